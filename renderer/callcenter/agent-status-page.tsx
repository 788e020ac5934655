import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { createPollingInterval } from '@/core/cache/query-client'
import { useTimeEveryMinute } from '@/core/page/current-minute'
import type { Pbx } from '@/core/service/pbxes'
import { useUserSession } from '@/core/session/use-user-session'
import { callCenterAgentsQuery } from '@/telephony/agent-queue/agents-queries'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { AgentBoard } from './agent-board/agent-board'
import { TimeAndWeekday } from './agent-board/time-and-weekday'
import styles from './agent-status-page.module.css'
import { CallCenterPageLayout } from './frame/call-center-page-layout'
import { QueryErrorNotice } from './frame/query-error-notice'

const POLL_INTERVAL_MS = 30_000

/** Shows the state of all agents of the PBX, and how long each has been in it. */
export function AgentStatusPage() {
  const pbx = useUserSession(session => session.pbx)
  return pbx && <AgentStatus pbx={pbx} />
}

function AgentStatus({ pbx }: { pbx: Pbx }) {
  const { t } = useTranslation()
  const now = useTimeEveryMinute()
  const agents = useQuery({
    ...callCenterAgentsQuery(pbx),
    refetchInterval: createPollingInterval(POLL_INTERVAL_MS),
    staleTime: 0,
  })
  return (
    <CallCenterPageLayout
      title={t('agentStatusFilters.header')}
      notice={agents.data && <QueryErrorNotice query={agents} />}
    >
      <div className={styles.board}>
        <TimeAndWeekday now={now} />
        <div className={styles.agents}>
          <QueryContent query={agents}>
            {data =>
              data.length === 0 ? (
                <EmptyState title={t('dashboards.noDataAvailable')} />
              ) : (
                <AgentBoard pbx={pbx} agents={data} now={now} />
              )
            }
          </QueryContent>
        </div>
      </div>
    </CallCenterPageLayout>
  )
}
