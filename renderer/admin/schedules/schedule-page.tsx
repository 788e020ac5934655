/*
 * Shows one schedule, chosen by the `id` in the URL. `SchedulePage` waits until the session has a
 * PBX and then hands both ids to `ScheduleLoader`, which runs `scheduleQuery`. `QueryContent` gets
 * the query and passes loaded data on to `ScheduleDetails`.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, useParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { useUserSession } from '@/core/session/use-user-session'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { ScheduleDetails } from './details/schedule-details'
import { scheduleQuery } from './schedules-queries'

export function SchedulePage() {
  const pbxId = useUserSession(session => session.pbxId)
  const { id } = useParams()
  // Comparing with `undefined` lets a `pbxId` of 0 through. The key remounts the loader for
  // another `id`, so no state carries over between schedules.
  return pbxId !== undefined && id && <ScheduleLoader key={id} pbxId={pbxId} id={id} />
}

function ScheduleLoader({ pbxId, id }: { pbxId: number; id: string }) {
  const { t } = useTranslation()
  const schedule = useQuery(scheduleQuery(pbxId, id))
  return (
    <QueryContent
      query={schedule}
      errorTitle={t('schedule.detail.toast.loadScheduleFailedTitle')}
      notFound={
        <EmptyState
          title={t('schedule.detail.notFound.title')}
          description={t('schedule.detail.notFound.description')}
          action={<Link to={AppRoute.SCHEDULES}>{t('schedule.detail.backToSchedules')}</Link>}
        />
      }
    >
      {data => <ScheduleDetails pbxId={pbxId} schedule={data} />}
    </QueryContent>
  )
}
