import { useUserSession } from '@/core/session/use-user-session'
import { SchedulesList } from './list/schedules-list'

/** Lists the schedules with the opening hours of the PBX's offices. */
export function SchedulesPage() {
  const pbx = useUserSession(session => session.pbx)
  return pbx && <SchedulesList pbxId={pbx.id} pbxUuid={pbx.uuid} />
}
