import { type ComponentProps, type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useIsNarrow } from '@/core/page/window-size'
import { CountBadge, CountBadgeVariant } from '@/ui/badge/count-badge'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import { Popup } from '@/ui/menu/popup'
import type { AccentColorName } from '@/ui/theme/themes'
import styles from './tile-popover.module.css'

interface TilePopoverProps {
  icon: IconComponent
  /** Accessible name of the button, such as its action and the number of entries. */
  name: string
  /** The room number. */
  room: string
  /** Color of the button if there are entries. */
  colorPalette?: AccentColorName | undefined
  badge?: string | undefined
  /** Title of the popover. */
  title: string
  /** Content of the popover. Only mounted while it is open, so that its data isn't fetched earlier. */
  children: ReactNode
}

/** A small button on a room's tile that opens a popover. */
export function RoomTileButtonWithPopover({
  icon,
  name,
  room,
  colorPalette,
  badge,
  title,
  children,
}: TilePopoverProps) {
  const { t } = useTranslation()
  const roomName = t('hotels.dashboard.roomDetail.title', { room: room || t('hotels.common.placeholder') })
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  return (
    <span className={styles.anchor}>
      <IconButton
        ref={button}
        actionIcon={icon}
        variant={IconButtonVariant.Default_100}
        size="sm"
        className={styles.button}
        data-color-palette={colorPalette}
        tooltipText={name}
        recordName={roomName}
        tooltipDisabled={isOpen}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      />
      {badge && (
        <CountBadge
          aria-hidden
          count={badge}
          size="xs"
          variant={CountBadgeVariant.Info}
          className={styles.badge}
        />
      )}
      {isOpen && (
        <Panel
          title={`${title}: ${roomName}`}
          anchorRef={button}
          onClose={reason => {
            setIsOpen(false)
            if (reason === 'escape') button.current?.focus()
          }}
        >
          {children}
        </Panel>
      )}
    </span>
  )
}

type PanelProps = Pick<TilePopoverProps, 'title' | 'children'> &
  Pick<ComponentProps<typeof Popup>, 'anchorRef' | 'onClose'>

/** Takes the focus when it opens, and again when the focused element is removed. */
function Panel({ title, children, ...popupProps }: PanelProps) {
  const isNarrow = useIsNarrow()
  const panel = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const element = panel.current
    if (!element) return
    element.focus({ preventScroll: true })
    const observer = new MutationObserver(() => {
      if (document.activeElement === document.body) element.focus({ preventScroll: true })
    })
    observer.observe(element, { childList: true, subtree: true })
    return () => observer.disconnect()
  }, [])
  return (
    <Popup {...popupProps} placement={isNarrow ? 'bottom-right' : 'right-top'} width="23.75rem">
      <div ref={panel} role="dialog" aria-label={title} tabIndex={-1} className={styles.panel}>
        {children}
      </div>
    </Popup>
  )
}
