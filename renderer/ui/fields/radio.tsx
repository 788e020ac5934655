/*
 * Builds a radio group from native radio inputs. `RadioGroup` shares its state through a context,
 * and each `Radio` compares its own value with it to find out whether it is selected. With
 * `value`, the caller controls the selection; without it, the browser keeps the selection and
 * `defaultValue` only sets the initial one.
 */
import { type ComponentProps, createContext, useContext, useId } from 'react'
import { classNames } from '@/ui/theme/class-names'
import type { AccentColorName } from '@/ui/theme/themes'
import styles from './checkbox-radio.module.css'

interface RadioGroupState {
  name?: string | undefined
  value?: string | undefined
  defaultValue?: string | undefined
  disabled?: boolean | undefined
  onValueChange?: ((value: string) => void) | undefined
}

/**
 * With this empty default, a `Radio` outside of a group starts unselected and reports its changes
 * to nobody.
 */
const RadioGroupContext = createContext<RadioGroupState>({})

/**
 * The state's types replace those of `div` attributes with the same name, such as `defaultValue`.
 */
interface RadioGroupProps extends RadioGroupState, Omit<ComponentProps<'div'>, keyof RadioGroupState> {
  colorPalette?: AccentColorName
}

export function RadioGroup({
  name,
  value,
  defaultValue,
  disabled,
  onValueChange,
  colorPalette = 'brand',
  className,
  ...attributes
}: RadioGroupProps) {
  const generatedName = useId()
  // Native radio inputs exclude each other only if they share a name. The generated one keeps
  // several groups in a form apart.
  const group = { name: name ?? generatedName, value, defaultValue, disabled, onValueChange }
  return (
    <RadioGroupContext value={group}>
      <div
        role="radiogroup"
        {...attributes}
        className={classNames(styles.group, className)}
        data-color-palette={colorPalette}
      />
    </RadioGroupContext>
  )
}

/**
 * The group decides on these props. It also sets `name`, which overrides one passed to a single
 * option.
 */
interface RadioProps extends Omit<ComponentProps<'input'>, 'type' | 'checked' | 'onChange'> {
  value: string
}

/** One option of a `RadioGroup`. Its children are the label. */
export function Radio({ value, disabled, className, children, ...input }: RadioProps) {
  const group = useContext(RadioGroupContext)
  return (
    <label className={classNames(styles.root, className)}>
      <span className={styles.control}>
        <input
          {...input}
          type="radio"
          name={group.name}
          value={value}
          disabled={disabled || group.disabled}
          {...(group.value === undefined
            ? { defaultChecked: value === group.defaultValue }
            : { checked: value === group.value })}
          className={classNames(styles.box, styles.round)}
          onChange={() => group.onValueChange?.(value)}
        />
        <span className={classNames(styles.mark, styles.dot)} />
      </span>
      {children && <span>{children}</span>}
    </label>
  )
}
