import { Children, type ComponentProps, type ReactNode, useMemo } from 'react'
import { flushSync } from 'react-dom'
import { useKeyPress } from '@/core/keyboard/key-press'
import { isPlainEscape } from '@/core/keyboard/key-target'
import { classNames } from '@/ui/theme/class-names'
import { DetailHeader } from './detail-header'
import { useIsListOverlay, useListPanelToggle } from './list-panel'
import { isInOpenRecordDetails, useFocusDetailsOnOpen } from './open-record'
import { ResponsiveListContainer } from './responsive-list-container'
import styles from './responsive-page.module.css'

/** The content of a panel. If it is a function, it is only called again after the caller has passed a different one. */
type Panel = ReactNode | (() => ReactNode)

interface ResponsivePageProps extends Omit<ComponentProps<'div'>, 'onToggle' | 'children'> {
  /** The title of the record. If its details load later, they render their own `DetailHeader` instead. */
  header?: ReactNode
  quickActionButtons?: ReactNode[]
  listPanel: Panel
  listPanelProps?: ComponentProps<'div'>
  detailPanel: Panel
  /** The record in the detail panel. It takes the focus when the user opens it, and Escape returns to its row. */
  openRecordId?: number | undefined
  /** The list is shown beside the details even on a narrow page. */
  listPanelAlwaysOpen?: boolean
  /** Called with `false` when a click has closed the sliding list. */
  onToggle?: (isOpen: boolean) => void
}

/** A page with a list and, beside it, the details of the selected record. */
export function ResponsivePage({
  header,
  quickActionButtons = [],
  listPanel,
  listPanelProps,
  detailPanel,
  openRecordId,
  listPanelAlwaysOpen = false,
  onToggle,
  className,
  ...attributes
}: ResponsivePageProps) {
  const record = useFocusDetailsOnOpen(openRecordId)
  const isSliding = useIsListOverlay()
  const { togglePanelVisibility } = useListPanelToggle()
  useKeyPress({
    filter: event => isPlainEscape(event) && isInOpenRecordDetails(event.target),
    onPress: () => {
      // The list must open first, because a hidden row can't take the focus.
      if (isSliding) flushSync(() => togglePanelVisibility(true))
      record.returnToRow()
    },
  })
  return (
    <div {...attributes} className={classNames(styles.page, className)}>
      <ResponsiveListContainer {...listPanelProps} isAlwaysOpen={listPanelAlwaysOpen} onToggle={onToggle}>
        {useRenderedPanel(listPanel)}
      </ResponsiveListContainer>
      <div {...record.attributes} className={styles.details}>
        {header && (
          <DetailHeader actions={quickActionButtons.length > 0 && Children.toArray(quickActionButtons)}>
            {header}
          </DetailHeader>
        )}
        {useRenderedPanel(detailPanel)}
      </div>
    </div>
  )
}

function useRenderedPanel(panel: Panel): ReactNode {
  return useMemo(() => (typeof panel === 'function' ? panel() : panel), [panel])
}
