/*
 * Shows the date range controls with three sources of state: the address of the page, a range held
 * in the component, and a modal that is opened by a button. In each case the control receives the
 * current range and hands a new one back through a setter, so the wrapper, not the control, owns
 * the value.
 */
import { CalendarDateTime } from '@internationalized/date'
import { useState } from 'react'
import { VantriButton } from '@/ui/button/vantri-button'
import { type DateTimeRange, dateTimeRangeToDates } from '@/ui/date-range/date-range-presets'
import { useDateRangeSearchParams } from '@/ui/date-range/date-range-search-params'
import { DateTimeRangeButton } from '@/ui/date-range/date-time-range-button'
import { ReportingDateTimeRangeModal } from '@/ui/date-range/reporting-date-time-range-modal'
import type { SamplesByComponent } from '../samples'

/**
 * Holds no state of its own: the hook supplies both the range and its setter.
 */
function RangeFromUrl() {
  const [range, setRange] = useDateRangeSearchParams()
  return <DateTimeRangeButton dateTimeRange={range} onValueChange={setRange} />
}

interface CustomRangeProps {
  range?: DateTimeRange
  isCompact?: boolean
}

/**
 * The range prop only seeds the state. A later change of the prop is ignored until the component
 * mounts anew, and without the prop the selection starts as undefined.
 */
function CustomRange({ range, isCompact = false }: CustomRangeProps) {
  const [selectedRange, setSelectedRange] = useState(range)
  return (
    <DateTimeRangeButton
      dateTimeRange={selectedRange}
      onValueChange={setSelectedRange}
      useQuickActionButton={isCompact}
      useExtendedDates
    />
  )
}

/**
 * Prints the bounds computed from the chosen range, so the effect of dateOnly on the actual times
 * can be read on the page.
 */
function WholeDays() {
  const [isOpen, setIsOpen] = useState(false)
  const [range, setRange] = useState<DateTimeRange>({})
  // Derived on each render instead of stored, so the text cannot fall behind the range. Either
  // bound may be missing, hence the optional calls below.
  const { after, before } = dateTimeRangeToDates(range)
  return (
    <>
      <VantriButton onClick={() => setIsOpen(true)}>Choose the days</VantriButton>
      <p>
        {after?.toLocaleString('en-US')} – {before?.toLocaleString('en-US')}
      </p>
      <ReportingDateTimeRangeModal
        isOpen={isOpen}
        dateTimeRange={range}
        dateOnly
        onClose={() => setIsOpen(false)}
        onSet={setRange}
      />
    </>
  )
}

/**
 * Months count from 1 here, unlike in Date, so this runs from March 20, 8:30 to June 21, 18:00.
 * The values carry no time zone.
 */
const SPRING = {
  after: new CalendarDateTime(2026, 3, 20, 8, 30),
  before: new CalendarDateTime(2026, 6, 21, 18),
}

export const samples: SamplesByComponent = {
  DateTimeRangeButton: {
    'in the address': <RangeFromUrl />,
    'with 60 and 90 days': <CustomRange />,
    'a custom range': <CustomRange range={SPRING} />,
    compact: <CustomRange isCompact />,
  },
  ReportingDateTimeRangeModal: {
    'whole days': <WholeDays />,
  },
}
