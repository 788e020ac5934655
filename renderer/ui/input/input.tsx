/*
 * Draws a one-line text field with an optional label, prefix and suffix. The caller owns the text:
 * the input shows `value`, and each change is reported through `onChange` as a plain string. A key
 * press goes to the caller's `onKeyDown` first and then, if it is a real Enter, to `onEnter`.
 */
import { type ComponentProps, type ReactNode, useId } from 'react'
import { useTranslation } from 'react-i18next'
import { Text, TextVariant } from '../text/text'
import { classNames } from '../theme/class-names'
import { isEnterPress } from './enter-key'
import styles from './input.module.css'

interface InputProps extends Omit<ComponentProps<'input'>, 'onChange' | 'prefix'> {
  /** Names the field; without it `aria-label` or `aria-labelledby` does. */
  label?: string
  /**
   * Keeps the label for screen readers only; it still names the input.
   */
  hideLabel?: boolean
  noBorder?: boolean
  direction?: 'horizontal' | 'vertical'
  /**
   * Sets both the look and `aria-invalid`, which is written after the other attributes and so wins
   * over one from the caller.
   */
  error?: boolean
  /** A short text before the field. */
  prefix?: string
  /** What stands in the field after the text, such as a button. */
  suffix?: ReactNode
  onChange?: (text: string) => void
  /** Takes the place of what Enter does in a form. */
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
  const ownId = useId()
  // A label needs an id to point to, so one is made up when the caller gives none; without a
  // label, the input goes without.
  const inputId = id ?? (label ? ownId : undefined)
  // `aria-label` and `aria-labelledby` are left out when there is a label, because they would
  // override it as the name. `type` comes before the other attributes, so a caller can replace it.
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
            onKeyDown?.(event)
            // Without `onEnter`, Enter keeps its usual effect, such as submitting the form. An
            // Enter that ends an input method's composition is left alone too.
            if (!onEnter || !isEnterPress(event)) return
            // Keeps the form from being submitted as well.
            event.preventDefault()
            onEnter()
          }}
        />
        {suffix}
      </div>
    </div>
  )
}
