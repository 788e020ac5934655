import { usePopover } from '@ark-ui/react/popover'
import type { ReactNode, RefObject, SyntheticEvent } from 'react'
import { classNames } from '../theme/class-names'
import { showOnTop } from '../theme/show-on-top'
import styles from './popup.module.css'

/** On which side of its anchor a menu stands, and with which edges in line. */
export const MenuPlacement = {
  BottomLeft: 'bottom-left',
  BottomCenter: 'bottom-center',
  BottomRight: 'bottom-right',
  TopLeft: 'top-left',
  TopRight: 'top-right',
  RightTop: 'right-top',
  RightBottom: 'right-bottom',
  LeftTop: 'left-top',
  LeftBottom: 'left-bottom',
} as const
export type MenuPlacement = (typeof MenuPlacement)[keyof typeof MenuPlacement]

const SIDES = {
  'bottom-left': 'bottom-start',
  'bottom-center': 'bottom',
  'bottom-right': 'bottom-end',
  'top-left': 'top-start',
  'top-right': 'top-end',
  'right-top': 'right-start',
  'right-bottom': 'right-end',
  'left-top': 'left-start',
  'left-bottom': 'left-end',
} as const

const GAP_TO_ANCHOR = 6

interface PopupProps {
  /** What it stands beside; a press there is not one outside. */
  anchorRef: RefObject<HTMLElement | null>
  placement?: MenuPlacement | undefined
  /** That of the anchor unless given. */
  width?: string | number | undefined
  /** Replaces `width` in a panel that is as wide as its content. */
  minWidth?: string | number | undefined
  /** A press outside, the focus gone elsewhere, or Escape while nothing has opened above it. */
  onClose: (reason: 'outside' | 'escape') => void
  /** What stands inside hears its keys at the document. */
  sharesKeys?: boolean
  className?: string | undefined
  children: ReactNode
}

/**
 * A panel that hangs on an element, above everything else and inside the window. It is there while it is mounted.
 * In the document it stands where it is written, so that it belongs to the dialog and the theme around it.
 */
export function Popup({
  anchorRef,
  placement = 'bottom-left',
  width,
  minWidth,
  onClose,
  sharesKeys = false,
  className,
  children,
}: PopupProps) {
  const popover = usePopover({
    open: true,
    autoFocus: false,
    restoreFocus: false,
    portalled: false,
    persistentElements: [() => anchorRef.current],
    positioning: {
      strategy: 'fixed',
      placement: SIDES[placement],
      gutter: GAP_TO_ANCHOR,
      sameWidth: width === undefined && minWidth === undefined,
      fitViewport: true,
      getAnchorElement: () => anchorRef.current,
    },
    onEscapeKeyDown: event => {
      event.preventDefault()
      event.stopPropagation()
      onClose('escape')
    },
    onOpenChange: () => onClose('outside'),
  })
  // What stands inside has the role.
  const { role: _role, tabIndex: _tabIndex, ...panel } = popover.getContentProps()
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps events from what stands behind
    <div
      {...popover.getPositionerProps()}
      ref={showOnTop}
      className={styles.layer}
      onClick={keepInside}
      onKeyDown={sharesKeys ? undefined : keepInside}
    >
      <div {...panel} className={classNames(styles.panel, className)} style={{ width, minWidth }}>
        {children}
      </div>
    </div>
  )
}

function keepInside(event: SyntheticEvent) {
  event.stopPropagation()
}
