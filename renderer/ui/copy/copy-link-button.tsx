import { Link } from 'lucide-react'
import { type ComponentProps, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { formatMillisecondsClock } from '@/core/formats/durations'
import { buildShareUrl } from '@/core/session/share-url'
import { IconButton, IconButtonVariant } from '../button/icon-button'
import { useMenu } from '../menu/use-menu'
import { useCopyLink } from './use-copy-link'

interface CopyLinkButtonProps extends Pick<ComponentProps<typeof IconButton>, 'size'> {
  /** Path of the page to link to. The default is the current page. */
  path?: string
  /** Returns the playback position of the page's recording in milliseconds. The link can include it. */
  getPosition?: () => number | undefined
  /** Called once the link is in the clipboard. */
  onCopied?: (isAtPosition: boolean) => void
}

/** Copies the link to a page. If a recording was played for a second or more, a menu also offers its position. */
export function CopyLinkButton({ path, getPosition, onCopied, size }: CopyLinkButtonProps) {
  const { t } = useTranslation()
  const copyLink = useCopyLink()
  const position = useRef(0)
  const copy = (isAtPosition: boolean) =>
    copyLink(buildShareUrl(path, { t: isAtPosition ? position.current : undefined }), () =>
      onCopied?.(isAtPosition),
    )
  const timeStamp = formatMillisecondsClock(position.current)
  const { isOpen, trigger, menu } = useMenu({
    items: [
      { value: false, content: t('global.tooltip.copyLink') },
      { value: true, content: t('global.tooltip.copyLinkAt', { timeStamp }) },
    ],
    menuOptions: { width: 'max-content' },
    onSelect: copy,
    onMenuOpenChange: isOpening => {
      if (!isOpening) return true
      position.current = Math.floor(getPosition?.() ?? 0)
      if (position.current >= 1_000) return true
      void copy(false)
      return false
    },
  })
  return (
    <>
      <IconButton
        {...trigger}
        {...(size && { size })}
        aria-haspopup={getPosition ? 'menu' : undefined}
        aria-expanded={getPosition ? isOpen : undefined}
        variant={IconButtonVariant.Default_200}
        actionIcon={Link}
        tooltipText={t('global.tooltip.copyLink')}
        tooltipDisabled={isOpen}
      />
      {menu}
    </>
  )
}
