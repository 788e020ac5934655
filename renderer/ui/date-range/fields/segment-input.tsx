import type { ComponentProps, SyntheticEvent } from 'react'
import { flushSync } from 'react-dom'
import { classNames } from '../../theme/class-names'
import styles from './fields.module.css'
import { leaveSegment, type SegmentRule, typeSegment } from './segments'

interface SegmentInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  rule: SegmentRule
  value: string
  onChange: (text: string) => void
}

/** One piece of a typed date or time. Once it is full, typing goes on in the next one of the same frame. */
export function SegmentInput({ rule, value, onChange, className, ...attributes }: SegmentInputProps) {
  const type = (input: HTMLInputElement) => {
    const text = typeSegment(rule, input.value)
    // Only now, because React puts the former text back after the event.
    if (text === undefined) queueMicrotask(() => input.select())
    if (text === undefined || text === value) return
    // At once: moving on makes the user leave this segment, and that must find the new text.
    flushSync(() => onChange(text))
    if (text.length === rule.digits) focusNext(input)
  }
  const leave = () => {
    const text = leaveSegment(rule, value)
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
      onChange={event => type(event.currentTarget)}
      onFocus={selectText}
      onClick={selectText}
      onBlur={leave}
      onKeyDown={event => event.key === 'Enter' && leave()}
    />
  )
}

export function selectText({ currentTarget }: SyntheticEvent<HTMLInputElement>) {
  currentTarget.select()
}

function focusNext(input: HTMLInputElement) {
  const segments = [...(input.parentElement?.querySelectorAll('input') ?? [])]
  segments[segments.indexOf(input) + 1]?.focus()
}
