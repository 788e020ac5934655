import { VantriInput } from '@/ui/input/vantri-input'

interface DateInputProps {
  /** As `2027-03-01`. */
  value: string
  min?: string
  onChoose: (date: string) => void
}

const LAST = '9999-12-31'

/** Without a last day the year has room for six digits, and a slip of the hand makes a date that no calendar reads. */
export function DateInput({ value, min, onChoose }: DateInputProps) {
  return (
    <VantriInput
      type="date"
      min={min}
      max={LAST}
      value={value}
      onChange={({ currentTarget }) => {
        const date = currentTarget.value
        onChoose(date.length > LAST.length ? '' : date)
      }}
    />
  )
}
