/*
 * Shows the dashboard of one call queue, chosen from the queues of the signed-in user's PBX. The
 * list of queues feeds both the selector in the header and the lookup below it. The selected id
 * and the settings are held here, above the detail view, so they outlast a change of queue.
 * Polling and figures are left to the detail view.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Pbx } from '@/core/service/pbxes'
import { useUserSession } from '@/core/session/use-user-session'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CallCenterPageLayout } from './frame/call-center-page-layout'
import { useQueueDashboardPreferences } from './queue-dashboard/dashboard-settings'
import { QueueDetail } from './queue-dashboard/queue-detail'
import { callQueuesQuery } from './queue-dashboard/queue-queries'
import { QueueSelector } from './queue-dashboard/queue-selector'

/** Shows the callers in a call queue and the agents who answer them. */
export function QueueDashboardPage() {
  const pbx = useUserSession(session => session.pbx)
  // Without a PBX in the session nothing renders, so `QueueDashboard` can rely on its id for the
  // query.
  return pbx && <QueueDashboard pbx={pbx} />
}

function QueueDashboard({ pbx }: { pbx: Pbx }) {
  const { t } = useTranslation()
  const queues = useQuery(callQueuesQuery(pbx.id))
  const [selectedId, setSelectedId] = useState<number>()
  const [settings, changeSettings] = useQueueDashboardPreferences()
  return (
    <CallCenterPageLayout
      title={t('queueDashboard.filters.title')}
      subtitle={t('queueDashboard.filters.subtitle')}
      controls={<QueueSelector queues={queues.data} selectedId={selectedId} onSelect={setSelectedId} />}
    >
      <QueryContent query={queues}>
        {all => {
          // Undefined before a choice is made, and also when the selected queue is no longer in
          // the list; both show the empty state. The key below remounts the detail for another
          // queue, so no state carries over.
          const queue = all.find(({ id }) => id === selectedId)
          return queue ? (
            <QueueDetail key={queue.id} {...{ pbx, queue, settings }} onSettingsChange={changeSettings} />
          ) : (
            <EmptyState
              title={t('queueDashboard.emptyState.title')}
              description={t('queueDashboard.emptyState.description')}
            />
          )
        }}
      </QueryContent>
    </CallCenterPageLayout>
  )
}
