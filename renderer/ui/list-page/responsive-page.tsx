import { Children, type ComponentProps, type ReactNode, useMemo } from 'react'
import { classNames } from '../theme/class-names'
import { DetailHeader } from './detail-header'
import { ResponsiveListContainer } from './responsive-list-container'
import styles from './responsive-page.module.css'

/** A function is asked again only when it is another one. */
type Panel = ReactNode | (() => ReactNode)

interface ResponsivePageProps extends Omit<ComponentProps<'div'>, 'onToggle' | 'children'> {
  /** A record whose details come later draws its own `DetailHeader` among them. */
  header?: ReactNode
  quickActionButtons?: ReactNode[]
  listPanel: Panel
  listPanelProps?: ComponentProps<'div'>
  detailPanel: Panel
  /** The list stands beside the details however narrow the page is. */
  listPanelAlwaysOpen?: boolean
  /** A press beside the sliding list has closed it. */
  onToggle?: (isOpen: boolean) => void
}

/** A list, and beside it what is chosen there under a bar of its own. */
export function ResponsivePage({
  header,
  quickActionButtons = [],
  listPanel,
  listPanelProps,
  detailPanel,
  listPanelAlwaysOpen = false,
  onToggle,
  className,
  ...attributes
}: ResponsivePageProps) {
  return (
    <div {...attributes} className={classNames(styles.page, className)}>
      <ResponsiveListContainer {...listPanelProps} isAlwaysOpen={listPanelAlwaysOpen} onToggle={onToggle}>
        {useDrawn(listPanel)}
      </ResponsiveListContainer>
      <div className={styles.details}>
        {header && (
          <DetailHeader actions={quickActionButtons.length > 0 && Children.toArray(quickActionButtons)}>
            {header}
          </DetailHeader>
        )}
        {useDrawn(detailPanel)}
      </div>
    </div>
  )
}

function useDrawn(panel: Panel): ReactNode {
  return useMemo(() => (typeof panel === 'function' ? panel() : panel), [panel])
}
