import { useInfiniteQuery, useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Pbx } from '@/core/service/pbxes'
import { useUserSession } from '@/core/session/use-user-session'
import { DateTimeRangeButton } from '@/ui/date-range/date-time-range-button'
import { useInMemoryDateRange } from '@/ui/date-range/in-memory-date-range'
import { usePolledInfiniteListProps } from '@/ui/list/infinite-list-props'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Dropdown } from '@/ui/select/dropdown'
import { eventLogPbxUsersQuery, infiniteEventLogQuery } from './event-log/event-log-query'
import { EventLogTable } from './event-log/event-log-table'
import styles from './event-log-page.module.css'
import { CallCenterPageLayout } from './frame/call-center-page-layout'
import { QueryErrorNotice } from './frame/query-error-notice'

const ALL_AGENTS = 'all'

/** Lists when agents joined or left the queues, and who changed their status. */
export function EventLogPage() {
  const pbx = useUserSession(session => session.pbx)
  return pbx && <EventLog pbx={pbx} />
}

function EventLog({ pbx }: { pbx: Pbx }) {
  const { t } = useTranslation()
  const [range, setRange] = useInMemoryDateRange('last30Days')
  const [agent, setAgent] = useState(ALL_AGENTS)
  const users = useQuery(eventLogPbxUsersQuery(pbx.id))
  const userUuid = agent === ALL_AGENTS ? undefined : agent
  const query = infiniteEventLogQuery(pbx, { range, userUuid })
  const log = useInfiniteQuery(query)
  const infiniteListProps = usePolledInfiniteListProps(log, query.queryKey)
  return (
    <CallCenterPageLayout
      title={t('eventLog.title')}
      notice={
        log.data &&
        (log.isRefetchError || !users.data) && <QueryErrorNotice query={log.isRefetchError ? log : users} />
      }
      controls={
        <>
          <div className={styles.agent}>
            <Dropdown
              aria-label={t('eventLog.filters.searchAgents')}
              items={[
                { value: ALL_AGENTS, content: t('eventLog.filters.allAgents') },
                ...(users.data ?? []).map(({ uuid, name }) => ({ value: uuid, content: name })),
              ]}
              selectedValue={agent}
              onSelect={setAgent}
              searchable
              menuOptions={{ width: '16rem', maxHeight: '20rem' }}
            />
          </div>
          <DateTimeRangeButton dateTimeRange={range} onValueChange={setRange} />
        </>
      }
    >
      <QueryContent query={log}>
        {events =>
          events.length === 0 ? (
            <EmptyState title={t('eventLogTable.noRecords')} description={t('eventLogTable.noRecordsHint')} />
          ) : (
            <EventLogTable events={events} users={users.data} infiniteListProps={infiniteListProps} />
          )
        }
      </QueryContent>
    </CallCenterPageLayout>
  )
}
