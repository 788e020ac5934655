import { useAtom } from 'jotai'
import { type ComponentProps, useRef } from 'react'
import { useOutsidePointerDown } from '@/core/page/outside-press'
import { classNames } from '@/ui/theme/class-names'
import {
  LIST_PANEL_ELEMENT_ID,
  LIST_PANEL_TOGGLE_SELECTOR,
  listPanelStateAtom,
  useIsListOverlay,
  useRegisterListPanel,
} from './list-panel'
import styles from './responsive-list-container.module.css'

interface ResponsiveListContainerProps extends Omit<ComponentProps<'div'>, 'ref' | 'onToggle'> {
  /** The list is shown beside the details even on a narrow page. */
  isAlwaysOpen: boolean
  onToggle: ((isOpen: boolean) => void) | undefined
}

/** The list panel. Both layouts use the same element, so the list keeps its scroll position and focus on resizing. */
export function ResponsiveListContainer({
  isAlwaysOpen,
  onToggle,
  className,
  ...attributes
}: ResponsiveListContainerProps) {
  const panel = useRef<HTMLDivElement>(null)
  useRegisterListPanel(panel, isAlwaysOpen)
  const isSliding = useIsListOverlay()
  const [{ isOpen }, setState] = useAtom(listPanelStateAtom)
  const close = () => {
    if (!isSliding || !isOpen) return
    setState(current => ({ ...current, isOpen: false }))
    onToggle?.(false)
  }
  useOutsidePointerDown(
    [panel],
    close,
    ({ target }) => target instanceof Element && target.closest(LIST_PANEL_TOGGLE_SELECTOR) !== null,
  )
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the handler only reacts to clicks on rows
    // biome-ignore lint/a11y/useKeyWithClickEvents: rows turn key presses into clicks
    <div
      {...attributes}
      ref={panel}
      onClick={({ target }) => {
        // A click on the selected row changes no selection, but the user wants to see its details.
        if (target instanceof Element && target.closest('[aria-current]')) close()
      }}
      id={LIST_PANEL_ELEMENT_ID}
      className={classNames(
        styles.panel,
        isSliding && styles.sliding,
        isSliding && !isOpen && styles.closed,
        className,
      )}
    />
  )
}
