import type { SlotTimes, WeeklySlot } from '../events/schedule-event'

/** What both editors of the weekly hours are given. */
export interface WeeklyHoursProps {
  slots: readonly WeeklySlot[]
  canDelete: boolean
  /** Each resolves to whether it was done; what failed has been told. */
  onCreate: (times: SlotTimes) => Promise<boolean>
  /** The slot as it was shown before. */
  onChange: (slot: WeeklySlot, times: SlotTimes) => Promise<boolean>
  onDelete: (slotIds: readonly string[]) => Promise<boolean>
}
