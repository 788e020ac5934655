import { File as FileIcon, X } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { classNames } from '@/ui/theme/class-names'
import { useLocalImagePreviewUrl } from '../local-image-preview-url'
import type { UnsentText } from '../unsent-texts'
import { isEmojiOnly } from './classify-text'
import styles from './unsent-message.module.css'

interface UnsentMessageBubbleProps {
  text: UnsentText
  onRetry: (text: UnsentText) => void
  onDiscard: (text: UnsentText) => void
}

/** A text that is being sent, or that could not be sent. */
export function UnsentMessageBubble({ text, onRetry, onDiscard }: UnsentMessageBubbleProps) {
  const { t } = useTranslation()
  const { body, file, status } = text
  const isLarge = isEmojiOnly(body) || (file !== undefined && !body)
  return (
    <div className={styles.message} data-status={status}>
      {status === 'sending' ? (
        <span className={styles.status}>{t('messageInput.statusMessage.uploading')}</span>
      ) : (
        <>
          <IconButton
            actionIcon={X}
            variant={IconButtonVariant.Default_100}
            size="xs"
            tooltipText={t('messageInput.discard')}
            onClick={() => onDiscard(text)}
          />
          <button type="button" className={styles.status} onClick={() => onRetry(text)}>
            {t('messageInput.statusMessage.failedToUpload')}.{' '}
            <span className={styles.retry}>{t('messageInput.retry')}</span>?
          </button>
        </>
      )}
      <div className={classNames(styles.bubble, isLarge && styles.large)}>
        {body}
        {file && <AttachedFile file={file} />}
      </div>
    </div>
  )
}

function AttachedFile({ file }: { file: File }) {
  const preview = useLocalImagePreviewUrl(file)
  return preview ? <img src={preview} alt={file.name} /> : <FileIcon size={42} aria-label={file.name} />
}
