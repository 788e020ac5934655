import { useAtom } from 'jotai'
import { type ReactNode, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { getTabId, getTabPanelId, TabList } from '@/ui/tabs/tab-list'
import { type CallDetailsTabId, selectedCallDetailsTabAtom } from '../calls/selected-tab'
import styles from './call-tabs.module.css'

const TABS: CallDetailsTabId[] = ['overview', 'transcripts', 'stats']

/**
 * The arrow keys control the player, so each tab is reached with the Tab key. Opened tabs stay mounted, which keeps
 * their scroll position and lets the transcript follow the player.
 */
export function CallDetailsTabs({ panels }: { panels: Record<CallDetailsTabId, ReactNode> }) {
  const { t } = useTranslation()
  const id = useId()
  const [selectedTab, setSelectedTab] = useAtom(selectedCallDetailsTabAtom)
  const [openedTabs, setOpenedTabs] = useState([selectedTab])
  if (!openedTabs.includes(selectedTab)) setOpenedTabs([...openedTabs, selectedTab])
  return (
    <>
      <TabList
        id={id}
        label={t('callDetails.title')}
        tabs={TABS}
        selectedTab={selectedTab}
        onSelect={setSelectedTab}
        renderTab={tab => t(`callDetails.tabs.${tab}`)}
        hasArrowKeys={false}
        className={styles.tabs}
      />
      <div className={styles.panels}>
        {openedTabs.map(tab => (
          <div
            key={tab}
            role="tabpanel"
            id={getTabPanelId(id, tab)}
            className={styles.panel}
            aria-labelledby={getTabId(id, tab)}
            // Makes the statistics scrollable with the keyboard. Other panels scroll when the focus moves between
            // their buttons.
            tabIndex={tab === 'stats' ? 0 : undefined}
            data-behind={tab !== selectedTab || undefined}
          >
            {panels[tab]}
          </div>
        ))}
      </div>
    </>
  )
}
