import { VantriInput } from '@/ui/fields/vantri-input'

interface DateInputProps {
  /** In the format `2027-03-01`. */
  value: string
  min?: string
  onChoose: (date: string) => void
}

const LAST = '9999-12-31'

/** A date field with a maximum. Without one, browsers accept years with six digits, which can't be parsed. */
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
