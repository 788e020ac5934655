import type { ComponentProps } from 'react'
import { usePartnerLogo } from '@/ui/branding/use-partner-branding'
import { classNames } from '@/ui/theme/class-names'
import styles from './auth-card.module.css'

/** The card of the sign-in pages. It is a third of the window wide, within limits that a class can change. */
export function AuthCard({ className, children, ...attributes }: ComponentProps<'section'>) {
  const Logo = usePartnerLogo()
  return (
    <section className={classNames(styles.card, className)} {...attributes}>
      <Logo className={styles.logo} />
      {children}
    </section>
  )
}

/** The column inside the card. */
export function AuthCardContent({ className, ...attributes }: ComponentProps<'div'>) {
  return <div className={classNames(styles.content, className)} {...attributes} />
}
