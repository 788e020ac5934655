import { VantriInput } from '@/ui/fields/vantri-input'

interface DateInputProps {
  /** In the format `2027-03-01`. */
  value: string
  min?: string
  onDateChange: (date: string) => void
}

const MAX_DATE = '9999-12-31'

/** A date field with a maximum. Without one, browsers accept years with six digits, which can't be parsed. */
export function DateInput({ value, min, onDateChange }: DateInputProps) {
  return (
    <VantriInput
      type="date"
      min={min}
      max={MAX_DATE}
      value={value}
      onChange={({ currentTarget }) => {
        const date = currentTarget.value
        onDateChange(date.length > MAX_DATE.length ? '' : date)
      }}
    />
  )
}
