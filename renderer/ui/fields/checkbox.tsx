import { Check, Minus } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { classNames } from '@/ui/theme/class-names'
import type { AccentColorName } from '@/ui/theme/themes'
import styles from './checkbox-radio.module.css'

interface CheckboxProps extends Omit<ComponentProps<'input'>, 'type' | 'checked' | 'onChange'> {
  checked?: boolean | 'indeterminate'
  onCheckedChange?: (isChecked: boolean) => void
  colorPalette?: AccentColorName
  /** Shown instead of the check mark. */
  icon?: ReactNode
}

/** A styled native checkbox, which renders fast enough for long lists. Its children are the label. */
export function Checkbox({
  checked,
  onCheckedChange,
  colorPalette = 'brand',
  icon,
  ref,
  className,
  children,
  ...input
}: CheckboxProps) {
  const isPartly = checked === 'indeterminate'
  const Mark = isPartly ? Minus : Check
  return (
    <label className={classNames(styles.root, className)} data-color-palette={colorPalette}>
      <span className={styles.control}>
        <input
          {...input}
          {...(checked !== undefined && { checked: checked === true })}
          type="checkbox"
          className={classNames(styles.box, isPartly && styles.partly)}
          ref={element => {
            // `indeterminate` has no HTML attribute, and the browser resets it on every click.
            if (element) element.indeterminate = isPartly
            if (typeof ref === 'function') return ref(element)
            if (ref) ref.current = element
          }}
          onChange={event => {
            onCheckedChange?.(event.target.checked)
            event.target.indeterminate = isPartly
          }}
        />
        <span className={styles.mark}>{icon ?? <Mark size={14} strokeWidth={3} aria-hidden />}</span>
      </span>
      {children && <span>{children}</span>}
    </label>
  )
}
