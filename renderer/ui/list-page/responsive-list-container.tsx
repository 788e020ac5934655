import { useAtom } from 'jotai'
import { type ComponentProps, useRef } from 'react'
import { useOutsidePointerDown } from '@/core/page/outside-press'
import { classNames } from '../theme/class-names'
import {
  LIST_PANEL_ELEMENT_ID,
  LIST_PANEL_TOGGLE_SELECTOR,
  listPanelStateAtom,
  useIsListSliding,
  useListPanel,
} from './list-panel'
import styles from './responsive-list-container.module.css'

interface ResponsiveListContainerProps extends Omit<ComponentProps<'div'>, 'ref' | 'onToggle'> {
  /** It stands beside the details however narrow the page is. */
  isAlwaysOpen: boolean
  onToggle: ((isOpen: boolean) => void) | undefined
}

/** One element in both layouts: the list keeps its place and its focus when the page changes its width. */
export function ResponsiveListContainer({
  isAlwaysOpen,
  onToggle,
  className,
  ...attributes
}: ResponsiveListContainerProps) {
  const panel = useRef<HTMLDivElement>(null)
  useListPanel(panel, isAlwaysOpen)
  const isSliding = useIsListSliding()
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
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears of the rows in it
    // biome-ignore lint/a11y/useKeyWithClickEvents: their keys come as clicks
    <div
      {...attributes}
      ref={panel}
      onClick={({ target }) => {
        // To choose what is chosen changes nothing, but whoever does so wants to see it.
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
