import type { ComponentProps, RefObject } from 'react'
import styles from './softphone-text-field.module.css'

interface SoftphoneTextFieldProps
  extends Pick<ComponentProps<'input'>, 'placeholder' | 'inputMode' | 'disabled' | 'onKeyDown'> {
  /** Accessible name of the field. */
  label: string
  clearLabel: string
  value: string
  onType: (input: HTMLInputElement) => void
  onClear: () => void
  inputRef?: RefObject<HTMLInputElement | null> | undefined
}

/** The large text field at the top of the phone. */
export function SoftphoneTextField({
  label,
  clearLabel,
  value,
  onType,
  onClear,
  inputRef,
  ...attributes
}: SoftphoneTextFieldProps) {
  return (
    <div className={styles.field}>
      <input
        {...attributes}
        ref={inputRef}
        type="text"
        autoComplete="off"
        className={styles.input}
        aria-label={label}
        value={value}
        onChange={event => onType(event.currentTarget)}
      />
      {value && !attributes.disabled && (
        <button
          type="button"
          className={styles.clear}
          onClick={() => {
            onClear()
            inputRef?.current?.focus()
          }}
        >
          {clearLabel}
        </button>
      )}
    </div>
  )
}
