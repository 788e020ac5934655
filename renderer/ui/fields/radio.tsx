import { type ComponentProps, createContext, useContext, useId } from 'react'
import { classNames } from '@/ui/theme/class-names'
import type { ColorPalette } from '@/ui/theme/themes'
import styles from './choice.module.css'

interface RadioChoice {
  name?: string | undefined
  value?: string | undefined
  defaultValue?: string | undefined
  disabled?: boolean | undefined
  onValueChange?: ((value: string) => void) | undefined
}

const RadioChoiceContext = createContext<RadioChoice>({})

interface RadioGroupProps extends RadioChoice, Omit<ComponentProps<'div'>, keyof RadioChoice> {
  colorPalette?: ColorPalette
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
  const ownName = useId()
  const choice = { name: name ?? ownName, value, defaultValue, disabled, onValueChange }
  return (
    <RadioChoiceContext value={choice}>
      <div
        role="radiogroup"
        {...attributes}
        className={classNames(styles.group, className)}
        data-color-palette={colorPalette}
      />
    </RadioChoiceContext>
  )
}

interface RadioProps extends Omit<ComponentProps<'input'>, 'type' | 'checked' | 'onChange'> {
  value: string
}

/** One option of a `RadioGroup`. Its children are the label. */
export function Radio({ value, disabled, className, children, ...input }: RadioProps) {
  const choice = useContext(RadioChoiceContext)
  return (
    <label className={classNames(styles.root, className)}>
      <span className={styles.control}>
        <input
          {...input}
          type="radio"
          name={choice.name}
          value={value}
          disabled={disabled || choice.disabled}
          {...(choice.value === undefined
            ? { defaultChecked: value === choice.defaultValue }
            : { checked: value === choice.value })}
          className={classNames(styles.box, styles.round)}
          onChange={() => choice.onValueChange?.(value)}
        />
        <span className={classNames(styles.mark, styles.dot)} />
      </span>
      {children && <span>{children}</span>}
    </label>
  )
}
