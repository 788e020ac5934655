import { Children, type ComponentProps, type ReactNode, useMemo } from 'react'
import { classNames } from '../theme/class-names'
import { useHasListPanel, useIsListSliding } from './list-panel'
import { ResponsiveListContainer } from './responsive-list-container'
import styles from './responsive-page.module.css'

/** A function is asked again only when it is another one. */
type Panel = ReactNode | (() => ReactNode)

interface ResponsivePageProps extends Omit<ComponentProps<'div'>, 'onToggle' | 'children'> {
  header?: ReactNode
  quickActionButtons?: ReactNode[]
  listPanel: Panel
  listPanelProps?: ComponentProps<'div'>
  detailPanel: Panel
  /** The list stands beside the details however narrow the window is. */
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
  useHasListPanel()
  const isSliding = useIsListSliding() && !listPanelAlwaysOpen
  return (
    <div {...attributes} className={classNames(styles.page, className)}>
      <ResponsiveListContainer {...listPanelProps} isSliding={isSliding} onToggle={onToggle}>
        {useDrawn(listPanel)}
      </ResponsiveListContainer>
      <div className={styles.details}>
        {header && (
          <div className={styles.header}>
            {header}
            {quickActionButtons.length > 0 && (
              <div className={styles.actions}>{Children.toArray(quickActionButtons)}</div>
            )}
          </div>
        )}
        {useDrawn(detailPanel)}
      </div>
    </div>
  )
}

function useDrawn(panel: Panel): ReactNode {
  return useMemo(() => (typeof panel === 'function' ? panel() : panel), [panel])
}
