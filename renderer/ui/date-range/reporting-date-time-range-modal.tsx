import { DateTimeRangeModal, type DateTimeRangeModalProps } from './date-time-range-modal'

const PLACEHOLDERS = { month: 'MM', day: 'DD', year: 'YYYY', hours: 'HH', minutes: 'MM', meridiem: 'AM' }

/** The dialog with the look of the reporting dashboards and the same placeholders in all languages. */
export function ReportingDateTimeRangeModal(
  properties: Omit<DateTimeRangeModalProps, 'appearance' | 'placeholders'>,
) {
  return <DateTimeRangeModal {...properties} appearance="report" placeholders={PLACEHOLDERS} />
}
