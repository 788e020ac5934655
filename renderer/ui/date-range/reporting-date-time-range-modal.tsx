import { DateTimeRangeModal, type DateTimeRangeModalProps } from './date-time-range-modal'

const PLACEHOLDERS = { month: 'MM', day: 'DD', year: 'YYYY', hours: 'HH', minutes: 'MM', meridiem: 'AM' }

/** The dialog in the dress of the reporting dashboards; its fields read the same in every language. */
export function ReportingDateTimeRangeModal(
  properties: Omit<DateTimeRangeModalProps, 'look' | 'placeholders'>,
) {
  return <DateTimeRangeModal {...properties} look="report" placeholders={PLACEHOLDERS} />
}
