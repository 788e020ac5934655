import { TriangleAlert } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import { AlertBanner } from '@/ui/text/alert-banner'
import styles from './auth-form.module.css'

interface AuthFormProps {
  onSubmit: () => void
  children: ReactNode
}

/**
 * The form in the card of a sign-in page. It focuses its first field. The browser's validation is off, because each
 * page validates its fields itself.
 */
export function AuthForm({ onSubmit, children }: AuthFormProps) {
  const form = useRef<HTMLFormElement>(null)
  useEffect(() => form.current?.querySelector('input')?.focus(), [])
  return (
    <form
      ref={form}
      className={styles.column}
      noValidate
      onSubmit={event => {
        event.preventDefault()
        onSubmit()
      }}
    >
      {children}
    </form>
  )
}

/** A message that replaces the form. It takes the focus, which was in the form. */
export function AuthFormReplacement({ children }: { children: ReactNode }) {
  const element = useRef<HTMLDivElement>(null)
  useEffect(() => element.current?.focus(), [])
  return (
    <div ref={element} className={styles.column} role="status" tabIndex={-1}>
      {children}
    </div>
  )
}

interface ErrorProps {
  id?: string
  children: ReactNode
}

/** Shows why submitting the form failed. */
export function FormErrorMessage({ id, children }: ErrorProps) {
  return (
    <AlertBanner id={id} role="alert" icon={<TriangleAlert size={20} aria-hidden />}>
      {children}
    </AlertBanner>
  )
}

/** Shows the error of one field. */
export function FieldErrorMessage({ id, children }: ErrorProps) {
  return (
    <p id={id} className={styles.fieldError} role="alert">
      {children}
    </p>
  )
}
