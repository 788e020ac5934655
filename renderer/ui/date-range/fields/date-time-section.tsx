/*
 * Groups the fields of one bound in a fieldset, which takes its accessible name from the label and
 * its description from the optional text, linked by ids with one generated stem.
 */
import { type ReactNode, useId } from 'react'
import styles from './fields.module.css'

interface DateTimeSectionProps {
  label: string
  optionalText: string
  children: ReactNode
}

export function DateTimeSection({ label, optionalText, children }: DateTimeSectionProps) {
  const id = useId()
  return (
    <fieldset className={styles.section} aria-labelledby={id} aria-describedby={`${id}-optional`}>
      <p className={styles.heading}>
        <strong id={id}>{label}</strong> <span id={`${id}-optional`}>{optionalText}</span>
      </p>
      <div className={styles.fields}>{children}</div>
    </fieldset>
  )
}
