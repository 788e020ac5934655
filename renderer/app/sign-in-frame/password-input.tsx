/*
 * Adds a button to the shared input that switches between hidden and readable text. The password
 * is hidden at first, and its value stays with the caller.
 */
import { Eye, EyeOff } from 'lucide-react'
import { type ComponentProps, useState } from 'react'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { Input } from '@/ui/fields/input'
import styles from './auth-form.module.css'

/**
 * The component sets `type` and `suffix` itself, so callers can't pass them. The `id` is required,
 * because the button refers to the field by it.
 */
interface PasswordInputProps extends Omit<ComponentProps<typeof Input>, 'type' | 'suffix'> {
  id: string
  /** Accessible name of the button that shows the password. */
  toggleLabel: string
}

export function PasswordInput({ toggleLabel, ...attributes }: PasswordInputProps) {
  const [isShown, setIsShown] = useState(false)
  return (
    <Input
      {...attributes}
      type={isShown ? 'text' : 'password'}
      suffix={
        <IconButton
          className={styles.showPassword}
          variant={IconButtonVariant.Default_000}
          size="sm"
          actionIcon={isShown ? EyeOff : Eye}
          ariaLabel={toggleLabel}
          aria-pressed={isShown}
          aria-controls={attributes.id}
          onClick={() => setIsShown(!isShown)}
        />
      }
    />
  )
}
