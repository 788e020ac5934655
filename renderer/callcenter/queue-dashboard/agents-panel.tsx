/*
 * Shows two tabs of agents with a search field and one table. The selected tab picks a list, the
 * search narrows it, and the table gets the result. Status changes aren't handled here: the
 * statuses and the callback pass through to the table in `tableProps`. The table is keyed by tab,
 * so switching mounts a new one, while the search text stays and applies to the other tab as well.
 */
import { memo, useEffect, useId, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { QueueAgent } from '@/core/service/queues'
import type { AgentStatus } from '@/telephony/agent-queue/call-center-agent-api'
import { CountBadge, CountBadgeVariant } from '@/ui/badge/count-badge'
import { SearchInput } from '@/ui/search/search-input'
import { getTabId, getTabPanelId, TabList } from '@/ui/tabs/tab-list'
import styles from './agents-panel.module.css'
import { QueueAgentsTable } from './agents-table'

/**
 * The order of the tabs on screen. Each name is also a key of `TAB_PROPS` and `agentsByTab`.
 */
const TABS = ['active', 'inactive'] as const
const TAB_PROPS = {
  active: { text: 'queueDashboard.agentsPanel.activeAgents', variant: CountBadgeVariant.Notification },
  inactive: { text: 'queueDashboard.agentsPanel.inactiveAgents', variant: CountBadgeVariant.Info },
} as const

interface AgentsPanelProps {
  activeAgents: readonly QueueAgent[]
  inactiveAgents: readonly QueueAgent[]
  customStatuses: readonly AgentStatus[] | undefined
  /** Must be a stable function, so that the memoized panel doesn't re-render. */
  onStatusSelect: (agent: QueueAgent, status: string) => void
}

/** Lists the agents in the queue and those who could join it. Memoized, because the callers beside it change often. */
export const AgentsPanel = memo(function AgentsPanel({
  activeAgents,
  inactiveAgents,
  ...tableProps
}: AgentsPanelProps) {
  const { t } = useTranslation()
  const id = useId()
  const [selectedTab, setSelectedTab] = useState<(typeof TABS)[number]>('active')
  const [search, setSearch] = useState('')
  // A new object on each render, but the arrays in it keep their identity, so the memo below still
  // holds. The badges count these full lists, so a search doesn't change the numbers.
  const agentsByTab = { active: activeAgents, inactive: inactiveAgents }
  const agents = agentsByTab[selectedTab]
  const matches = useMemo(() => findAgents(agents, search), [agents, search])
  const tabId = getTabId(id, selectedTab)
  const hasRows = matches.length > 0
  // Changing an agent's status may remove the last row with the focused button. Focus then moves to the tab.
  useEffect(() => {
    if (!hasRows) return
    // The cleanup runs after the rows are gone from the page. A removed button leaves focus on the
    // body, and only then is it moved; focus in the search field, for instance, stays where it is.
    return () => {
      if (document.activeElement === document.body) document.getElementById(tabId)?.focus()
    }
  }, [hasRows, tabId])
  return (
    <section className={styles.panel} aria-label={t('queueDashboard.agentsPanel.title')}>
      <header className={styles.header}>
        <h3>{t('queueDashboard.agentsPanel.title')}</h3>
        <TabList
          id={id}
          tabs={TABS}
          selectedTab={selectedTab}
          onSelect={setSelectedTab}
          label={t('queueDashboard.agentsPanel.title')}
          renderTab={tab => (
            <>
              {t(TAB_PROPS[tab].text)}{' '}
              <CountBadge size="sm" count={agentsByTab[tab].length} variant={TAB_PROPS[tab].variant} />
            </>
          )}
        />
        <SearchInput
          className={styles.search}
          inputLabel={t('queueDashboard.agentsPanel.searchPlaceholder')}
          placeholder={t('queueDashboard.agentsPanel.searchPlaceholder')}
          onChange={({ label }) => setSearch(label)}
        />
      </header>
      <div role="tabpanel" id={getTabPanelId(id, selectedTab)} aria-labelledby={tabId}>
        <QueueAgentsTable
          key={selectedTab}
          {...tableProps}
          agents={matches}
          isActive={selectedTab === 'active'}
        />
      </div>
    </section>
  )
})

/**
 * Matches a part of the name or the extension, ignoring case: " ANN " finds Anna, and "100" finds
 * extension 1001.
 */
function findAgents(agents: readonly QueueAgent[], search: string): readonly QueueAgent[] {
  const searchText = search.trim().toLowerCase()
  // Returns the same array for a blank search, so its identity changes only with the agents.
  if (!searchText) return agents
  return agents.filter(({ name, extension }) =>
    [name, extension].some(text => text.toLowerCase().includes(searchText)),
  )
}
