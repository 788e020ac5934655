import type { SlotTimes, WeeklySlot } from '../events/schedule-event'

/** The props of the calendar and the table, which both edit the weekly hours. */
export interface WeeklyHoursProps {
  slots: readonly WeeklySlot[]
  canDelete: boolean
  /** Like the other callbacks, resolves to whether the change was saved, and shows errors itself. */
  onCreate: (times: SlotTimes) => Promise<boolean>
  /** `slot` contains the times before the change. */
  onChange: (slot: WeeklySlot, times: SlotTimes) => Promise<boolean>
  onDelete: (slotIds: readonly string[]) => Promise<boolean>
}
