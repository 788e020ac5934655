/*
 * Renders a value as a button that copies it and shows a confirmation in its place while
 * `hasCopied` is true. Success is announced instead of shown as a toast, because the `onSuccess`
 * given here replaces the hook's default.
 */
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { Tooltip } from '../button/tooltip'
import styles from './copyable-text.module.css'
import { useCopyToClipboard } from './use-copy-to-clipboard'

const COPIED_MS = 1_500

/** A value that is copied when the user clicks it. */
export function CopyableText({ value, isMuted = false }: { value: string; isMuted?: boolean }) {
  const { t } = useTranslation()
  const { copyToClipboard, hasCopied } = useCopyToClipboard({
    timeout: COPIED_MS,
    onSuccess: () => announce(t('users.list.copied')),
  })
  // This return has to stay below the hooks, since React needs the same hooks in every render,
  // also when `value` becomes empty.
  if (!value) return <span className={styles.muted}>—</span>
  return (
    <Tooltip content={t('users.list.clickToCopy')}>
      <button
        type="button"
        className={hasCopied ? styles.copied : isMuted ? styles.muted : styles.text}
        onClick={() => copyToClipboard(value)}
      >
        {hasCopied ? t('users.list.copied') : value}
      </button>
    </Tooltip>
  )
}
