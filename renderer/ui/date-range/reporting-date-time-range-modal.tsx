import { DateTimeRangeModal, type DateTimeRangeModalProps } from './date-time-range-modal'

const PLACEHOLDERS = { month: 'MM', day: 'DD', year: 'YYYY', hours: 'HH', minutes: 'MM', meridiem: 'AM' }

/** `DateTimeRangeModal` in the style of the reporting dashboards, with the same placeholders in all languages. */
export function ReportingDateTimeRangeModal(
  properties: Omit<DateTimeRangeModalProps, 'appearance' | 'placeholders'>,
) {
  return <DateTimeRangeModal {...properties} appearance="report" placeholders={PLACEHOLDERS} />
}
