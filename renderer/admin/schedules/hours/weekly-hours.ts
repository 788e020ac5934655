import type { SlotTimes, WeeklySlot } from '../events/schedule-event'

/** What both editors of the weekly hours are given. */
export interface WeeklyHoursProps {
  slots: readonly WeeklySlot[]
  canDelete: boolean
  /** Each resolves to whether it was done; what failed has been told. */
  onCreate: (times: SlotTimes) => Promise<boolean>
  onChange: (slotId: string, times: SlotTimes) => Promise<boolean>
  onDelete: (slotIds: readonly string[]) => Promise<boolean>
}
