import { useQuery } from '@tanstack/react-query'
import { CalendarClock, Plus } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { showSuccessToast } from '@/core/announcements/toasts'
import { useClientSideRecordList } from '@/core/cache/record-list'
import { AppRoute } from '@/core/page/app-route'
import type { ScheduleRecord } from '@/core/service/schedules'
import { useHasRole } from '@/core/session/use-has-role'
import { usePbxTimeZone } from '@/core/settings/system-settings'
import { VantriButton } from '@/ui/button/vantri-button'
import { CardList, useFocusAfterCardDeletion } from '@/ui/list/card-list'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { DeleteScheduleDialog } from '../delete-schedule-dialog'
import { withLocalizedScheduleErrors } from '../localize-schedule-error'
import { ScheduleDialog, type ScheduleFormValues } from '../schedule-dialog'
import { createSchedule, schedulesQuery } from '../schedules-queries'
import { ScheduleCard } from './schedule-card'

export function SchedulesList({ pbxId, pbxUuid }: { pbxId: number; pbxUuid: string }) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const canDelete = useHasRole()('senior')
  const pbxTimeZone = usePbxTimeZone(pbxId).data
  const schedules = useQuery(schedulesQuery(pbxId, pbxUuid))
  const list = useClientSideRecordList({ query: schedules, records: schedules.data, readText: readName })
  const [isCreating, setIsCreating] = useState(false)
  const [scheduleToDelete, setScheduleToDelete] = useState<ScheduleRecord>()
  const { listRef, handleOpen, handleDeleted, getFinalFocus } = useFocusAfterCardDeletion()
  const create = async ({ name, description, timeZone, hasDefaultHours }: ScheduleFormValues) => {
    const fields = {
      name: name.trim(),
      description: description.trim(),
      time_zone: timeZone,
      pbx_uuid: pbxUuid,
    }
    const created = await createSchedule(fields, { hasDefaultHours })
    showSuccessToast({
      message: t('schedule.list.toast.createSuccess'),
      description: t('schedule.list.toast.createSuccessDescription'),
    })
    return created
  }
  return (
    <>
      <CardList
        listRef={listRef}
        title={t('schedule.list.title')}
        subtitle={t('schedule.list.subtitle')}
        list={list}
        search={{ label: t('schedule.list.search.aria'), placeholder: t('schedule.list.search.placeholder') }}
        actions={
          <VantriButton leftIcon={Plus} onClick={() => setIsCreating(true)}>
            {t('schedule.list.newSchedule')}
          </VantriButton>
        }
        errorTitle={t('schedule.queryError.fetchSchedules')}
        emptyState={
          <EmptyState
            icon={<CalendarClock size={32} aria-hidden />}
            title={t('schedule.list.noSchedules')}
            description={t('schedule.list.noSchedulesDescription')}
          />
        }
        noResults={{
          title: t('schedule.list.noSearchMatches'),
          description: t('schedule.list.noSearchMatchesDescription'),
        }}
        renderCard={schedule => (
          <ScheduleCard
            pbxId={pbxId}
            schedule={schedule}
            onDelete={
              canDelete
                ? button => {
                    handleOpen(button)
                    setScheduleToDelete(schedule)
                  }
                : undefined
            }
          />
        )}
      />
      <ScheduleDialog
        timeZone={pbxTimeZone ?? new Intl.DateTimeFormat().resolvedOptions().timeZone}
        open={isCreating}
        onClose={() => setIsCreating(false)}
        save={values =>
          withLocalizedScheduleErrors(create(values), t('schedule.list.toast.createFailedDescription'))
        }
        onSaved={({ id }) => navigate(`${AppRoute.SCHEDULES}/${id}`)}
      />
      <DeleteScheduleDialog
        pbxId={pbxId}
        schedule={scheduleToDelete}
        fallback={t('schedule.list.toast.deleteFailed')}
        finalFocusEl={getFinalFocus}
        onClose={() => setScheduleToDelete(undefined)}
        onDeleted={handleDeleted}
      />
    </>
  )
}

function readName({ name }: ScheduleRecord): string {
  return name
}
