import type { KeyboardEvent, ReactNode } from 'react'
import { classNames } from '../theme/class-names'
import styles from './tab-list.module.css'

interface TabListProps<Tab extends string> {
  /** The prefix of the ids of the tabs and their panels. */
  id: string
  tabs: readonly Tab[]
  selectedTab: Tab
  onSelect: (tab: Tab) => void
  renderTab: (tab: Tab) => ReactNode
  /** The accessible name of the tab list. */
  label?: string | undefined
  /** `false` if the arrow keys have another use here. The Tab key then reaches each tab. */
  hasArrowKeys?: boolean
  className?: string | undefined
}

export const getTabId = (id: string, tab: string) => `${id}-tab-${tab}`
export const getTabPanelId = (id: string, tab: string) => `${id}-panel-${tab}`

/** The tabs above a view. The caller renders the panel of the selected one. */
export function TabList<Tab extends string>({
  id,
  tabs,
  selectedTab,
  onSelect,
  renderTab,
  label,
  hasArrowKeys = true,
  className,
}: TabListProps<Tab>) {
  const onKeyDown = (event: KeyboardEvent) => {
    const index = tabs.indexOf(selectedTab)
    const next = { ArrowRight: index + 1, ArrowLeft: index - 1, Home: 0, End: -1 }[event.key]
    const tab = next === undefined ? undefined : tabs.at(next % tabs.length)
    if (!tab) return
    event.preventDefault()
    onSelect(tab)
    document.getElementById(getTabId(id, tab))?.focus()
  }
  return (
    <div
      role="tablist"
      aria-label={label}
      className={classNames(styles.tabs, className)}
      onKeyDown={hasArrowKeys ? onKeyDown : undefined}
    >
      {tabs.map(tab => (
        <button
          key={tab}
          type="button"
          role="tab"
          id={getTabId(id, tab)}
          aria-controls={getTabPanelId(id, tab)}
          aria-selected={tab === selectedTab}
          tabIndex={hasArrowKeys && tab !== selectedTab ? -1 : 0}
          onClick={() => onSelect(tab)}
        >
          {renderTab(tab)}
        </button>
      ))}
    </div>
  )
}
