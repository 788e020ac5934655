import { usePopover } from '@ark-ui/react/popover'
import type { ReactNode, RefObject, SyntheticEvent } from 'react'
import { moveToTopLayer } from '@/ui/theme/top-layer'
import { classNames } from '../theme/class-names'
import styles from './popup.module.css'

/** The side of the anchor on which a menu opens, and the edge with which it is aligned. */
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

/**
 * Content that grows while the panel is open, such as a list that loads, moves the panel to the other side of the anchor
 * rather than being squeezed below this height.
 */
const MAX_HEIGHT = 'max(var(--available-height), min(15rem, 50vh - 4rem))'

interface PopupProps {
  /** The element beside which the panel is shown. A press on it doesn't count as a press outside. */
  anchorRef: RefObject<HTMLElement | null>
  placement?: MenuPlacement | undefined
  /** By default, the panel is as wide as its anchor. */
  width?: string | number | undefined
  /** Used instead of `width` for a panel that is as wide as its content. */
  minWidth?: string | number | undefined
  /** Called if the user presses or focuses something outside, or presses Escape with no other layer open above. */
  onClose: (reason: 'outside' | 'escape') => void
  /** Lets key events reach the document, for content that listens there. */
  sharesKeys?: boolean
  className?: string | undefined
  children: ReactNode
}

/**
 * A panel beside an element, above all other content. It is open while it is mounted. It isn't rendered in a portal, so
 * it remains part of the dialog and the theme that contain it.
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
  const positioner = popover.getPositionerProps()
  // The content of the panel has its own role.
  const { role: _role, tabIndex: _tabIndex, ...panel } = popover.getContentProps()
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the handlers only stop events from reaching the elements around it
    <div
      {...positioner}
      ref={moveToTopLayer}
      className={styles.layer}
      style={{ ...positioner.style, maxHeight: MAX_HEIGHT }}
      onClick={stopPropagation}
      onKeyDown={sharesKeys ? undefined : stopPropagation}
    >
      <div {...panel} className={classNames(styles.panel, className)} style={{ width, minWidth }}>
        {children}
      </div>
    </div>
  )
}

function stopPropagation(event: SyntheticEvent) {
  event.stopPropagation()
}
