import type { ComponentProps, SyntheticEvent } from 'react'
import { flushSync } from 'react-dom'
import { classNames } from '../../theme/class-names'
import styles from './fields.module.css'
import { type DateTimeSegmentRule, normalizeSegmentInput, padSegmentOnBlur } from './segments'

interface SegmentInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  rule: DateTimeSegmentRule
  value: string
  onChange: (text: string) => void
}

/** An input for one part of a date or time. Once it is full, the next input in the same parent gets the focus. */
export function DateTimeSegmentInput({ rule, value, onChange, className, ...attributes }: SegmentInputProps) {
  const handleInput = (input: HTMLInputElement) => {
    const text = normalizeSegmentInput(rule, input.value)
    // React restores the previous text after the event, so the text can only be selected then.
    if (text === undefined) queueMicrotask(() => input.select())
    if (text === undefined || text === value) return
    // Moving the focus triggers `onBlur`, which needs the new text. So the text must be rendered before.
    flushSync(() => onChange(text))
    if (text.length === rule.digits) focusNext(input)
  }
  const handleBlur = () => {
    const text = padSegmentOnBlur(rule, value)
    if (text !== value) flushSync(() => onChange(text))
  }
  return (
    <input
      type="text"
      inputMode="numeric"
      autoComplete="off"
      pattern={`\\d{${rule.digits}}`}
      {...attributes}
      className={classNames(styles.segment, rule.digits > 2 && styles.wide, className)}
      value={value}
      onChange={event => handleInput(event.currentTarget)}
      onFocus={selectInputText}
      onClick={selectInputText}
      onBlur={handleBlur}
      onKeyDown={event => event.key === 'Enter' && handleBlur()}
    />
  )
}

/** Handles an event of an input by selecting its text. */
export function selectInputText({ currentTarget }: SyntheticEvent<HTMLInputElement>) {
  currentTarget.select()
}

function focusNext(input: HTMLInputElement) {
  const segments = [...(input.parentElement?.querySelectorAll('input') ?? [])]
  segments[segments.indexOf(input) + 1]?.focus()
}
