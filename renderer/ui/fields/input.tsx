/*
 * Renders a controlled text input with an optional label, prefix and suffix. The caller owns the
 * text: typing only calls `onChange`, and the input shows the new text once it comes back as
 * `value`. Remaining props go to the `input` element, but `className` goes to the wrapper around
 * the label and the field.
 */
import { type ComponentProps, type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Text, TextVariant } from '@/ui/text/text'
import { classNames } from '@/ui/theme/class-names'
import { isEnterPress } from './enter-key'
import styles from './input.module.css'

/**
 * The inherited `onChange` is left out because it takes an event, while the one declared here
 * takes the text.
 */
interface InputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'prefix'> {
  /** The accessible name. `aria-label` and `aria-labelledby` only apply without it. */
  label?: string
  /**
   * The label stays in the document for assistive technology, so the input keeps its name.
   */
  hideLabel?: boolean
  noBorder?: boolean
  direction?: 'horizontal' | 'vertical'
  /**
   * Sets the error style and `aria-invalid`. The caller has to show the message.
   */
  error?: boolean
  /** A short text at the start of the field. */
  prefix?: string
  /** An element at the end of the field, such as a button. */
  suffix?: ReactNode
  onChange?: (text: string) => void
  /** Called when the user presses Enter, which then doesn't submit the form. */
  onEnter?: () => void
}

export function Input({
  label,
  hideLabel = false,
  noBorder = false,
  direction = 'horizontal',
  error = false,
  prefix,
  suffix,
  onChange,
  onEnter,
  onKeyDown,
  id,
  value = '',
  placeholder,
  className,
  'aria-label': ariaLabel,
  'aria-labelledby': ariaLabelledBy,
  ...attributes
}: InputProps) {
  const { t } = useTranslation()
  const generatedId = useId()
  // The label needs an id to point to. That of the caller wins, and one is generated only if there
  // is a label.
  const inputId = id ?? (label ? generatedId : undefined)
  return (
    <div className={classNames(styles.wrapper, direction === 'vertical' && styles.vertical, className)}>
      {label && (
        <label htmlFor={inputId} className={hideLabel ? 'visually-hidden' : styles.label}>
          {hideLabel ? (
            label
          ) : (
            <Text
              as="span"
              fontStyle={TextVariant.Normal}
              weight="bold"
              color="var(--fg-subtle)"
              text={label}
            />
          )}
        </label>
      )}
      <div className={classNames(styles.field, error && styles.error, noBorder && styles.noBorder)}>
        {prefix && (
          <span className={styles.prefix}>
            <Text as="span" fontStyle={TextVariant.Small} color="var(--fg-subtle)" text={prefix} />
          </span>
        )}
        <input
          type="text"
          {...attributes}
          {...(label ? {} : { 'aria-label': ariaLabel, 'aria-labelledby': ariaLabelledBy })}
          id={inputId}
          className={styles.input}
          value={value}
          placeholder={placeholder ?? t('global.input.defaultPlaceholder', 'Type here')}
          aria-invalid={error}
          onChange={event => onChange?.(event.target.value)}
          onKeyDown={event => {
            // The caller's handler sees every key first, including Enter. Without `onEnter`, Enter
            // keeps its default action and can submit the form.
            onKeyDown?.(event)
            if (!onEnter || !isEnterPress(event)) return
            event.preventDefault()
            onEnter()
          }}
        />
        {suffix}
      </div>
    </div>
  )
}
