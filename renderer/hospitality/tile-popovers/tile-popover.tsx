import { type ComponentProps, type ReactNode, useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useIsNarrow } from '@/core/page/window-size'
import { CountBadge, CountBadgeVariant } from '@/ui/badge/count-badge'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import { Popup } from '@/ui/menu/popup'
import type { ColorPalette } from '@/ui/theme/themes'
import styles from './tile-popover.module.css'

interface TilePopoverProps {
  icon: IconComponent
  /** What can be done there, and what there is. */
  name: string
  /** The number of the room. */
  room: string
  /** There is something. */
  colorPalette?: ColorPalette | undefined
  badge?: string | undefined
  /** Names what opens. */
  title: string
  /** Drawn, and asked for, only while it is open. */
  children: ReactNode
}

/** A small button on the tile of a room, and what opens beside it. */
export function TilePopover({ icon, name, room, colorPalette, badge, title, children }: TilePopoverProps) {
  const { t } = useTranslation()
  const roomName = t('hotels.dashboard.roomDetail.title', { room: room || t('hotels.common.placeholder') })
  const button = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  return (
    <span className={styles.place}>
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

/** Has the keyboard from the start, and again when what had it is gone. */
function Panel({ title, children, ...place }: PanelProps) {
  const isNarrow = useIsNarrow()
  const panel = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const element = panel.current
    if (!element) return
    element.focus({ preventScroll: true })
    const watch = new MutationObserver(() => {
      if (document.activeElement === document.body) element.focus({ preventScroll: true })
    })
    watch.observe(element, { childList: true, subtree: true })
    return () => watch.disconnect()
  }, [])
  return (
    <Popup {...place} placement={isNarrow ? 'bottom-right' : 'right-top'} width="23.75rem">
      <div ref={panel} role="dialog" aria-label={title} tabIndex={-1} className={styles.panel}>
        {children}
      </div>
    </Popup>
  )
}
