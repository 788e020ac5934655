import type { OpeningHoursTimes } from '../events/opening-hours-changes'
import type { OpeningHoursSlot } from '../events/schedule-event'

/** The props of the calendar and the table, which both edit the weekly hours. */
export interface WeeklyHoursEditorProps {
  slots: readonly OpeningHoursSlot[]
  canDelete: boolean
  /** Like the other callbacks, resolves to whether the change was saved, and shows errors itself. */
  onCreate: (times: OpeningHoursTimes) => Promise<boolean>
  /** `slot` contains the times before the change. */
  onChange: (slot: OpeningHoursSlot, times: OpeningHoursTimes) => Promise<boolean>
  onDelete: (slots: readonly OpeningHoursSlot[]) => Promise<boolean>
}
