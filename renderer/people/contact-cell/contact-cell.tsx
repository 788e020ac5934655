import { Bot, ContactRound } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import styles from './contact-cell.module.css'
import { NumberMenu } from './number-menu'

interface ContactCellProps extends Pick<ComponentProps<typeof NumberMenu>, 'callee'> {
  title: ReactNode
  subtitle?: ReactNode
  number: string
  isExtension?: boolean
  /** A record of the office's contacts stands behind the title. */
  isKnownContact?: boolean
  /** An assistant of the PBX answered. */
  isBotCall?: boolean
  /** Names the menu; without one there is none. */
  actionsLabel?: string
}

/** One side of a call in a table: who it is, and what can be done with the number. */
export function ContactCell({
  title,
  subtitle,
  number,
  isExtension = false,
  isKnownContact = false,
  isBotCall = false,
  actionsLabel,
  callee,
}: ContactCellProps) {
  const Mark = isBotCall ? Bot : isKnownContact ? ContactRound : undefined
  return (
    <div className={styles.cell}>
      <div className={styles.title}>
        {Mark && <Mark size={14} aria-hidden />}
        <span>{title}</span>
      </div>
      <div className={styles.subtitle}>
        {subtitle && <span>{subtitle}</span>}
        {isExtension && (
          <ExtensionBadge extension={number} size="sm" variant={ExtensionBadgeVariant.LightGray} />
        )}
        {actionsLabel && number && (
          <span className={styles.menu}>
            <NumberMenu {...{ number, isExtension }} {...(callee && { callee })} ariaLabel={actionsLabel} />
          </span>
        )}
      </div>
    </div>
  )
}
