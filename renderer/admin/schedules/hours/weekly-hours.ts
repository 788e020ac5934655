import type { OpeningHoursSlot, OpeningHoursTimes } from '../events/schedule-event'

/** The props of the calendar and the table, which both edit the weekly hours. */
export interface WeeklyHoursEditorProps {
  slots: readonly OpeningHoursSlot[]
  canDelete: boolean
  /** Like the other callbacks, resolves to whether the change was saved, and shows errors itself. */
  onCreate: (times: OpeningHoursTimes) => Promise<boolean>
  /** `slot` contains the times before the change. */
  onChange: (slot: OpeningHoursSlot, times: OpeningHoursTimes) => Promise<boolean>
  onDelete: (slotIds: readonly string[]) => Promise<boolean>
}
