import { TriangleAlert } from 'lucide-react'
import { type ReactNode, useEffect, useRef } from 'react'
import { AlertBanner } from '@/ui/text/alert-banner'
import styles from './auth-form.module.css'

interface AuthFormProps {
  onSubmit: () => void
  children: ReactNode
}

/** The form inside the card. Typing goes to its first field; what is typed it checks itself. */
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

/** Takes the place of the form, and the focus, which went with the form. */
export function AuthNotice({ children }: { children: ReactNode }) {
  const element = useRef<HTMLDivElement>(null)
  useEffect(() => element.current?.focus(), [])
  return (
    <div ref={element} className={styles.column} role="status" tabIndex={-1}>
      {children}
    </div>
  )
}

interface ProblemProps {
  id?: string
  children: ReactNode
}

/** Why nothing came of what the user sent. */
export function FormProblem({ id, children }: ProblemProps) {
  return (
    <AlertBanner id={id} role="alert" icon={<TriangleAlert size={20} aria-hidden />}>
      {children}
    </AlertBanner>
  )
}

/** What is wrong with one field. */
export function FieldProblem({ id, children }: ProblemProps) {
  return (
    <p id={id} className={styles.fieldError} role="alert">
      {children}
    </p>
  )
}
