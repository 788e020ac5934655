import { Bot, ContactRound } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import styles from './contact-cell.module.css'
import { PhoneNumberMenu } from './number-menu'

interface ContactCellProps extends Pick<ComponentProps<typeof PhoneNumberMenu>, 'callee'> {
  title: ReactNode
  subtitle?: ReactNode
  number: string
  isExtension?: boolean
  /** Whether the title is the name of a contact. */
  isKnownContact?: boolean
  /** Whether an automated assistant of the PBX took part in the call. */
  isBotCall?: boolean
  /** Accessible name of the menu for the number. Without it, there is no menu. */
  actionsLabel?: string
}

/** A table cell for one party of a call, with a menu for the number. */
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
  const Icon = isBotCall ? Bot : isKnownContact ? ContactRound : undefined
  return (
    <div className={styles.cell}>
      <div className={styles.title}>
        {Icon && <Icon size={14} aria-hidden />}
        <span>{title}</span>
      </div>
      <div className={styles.subtitle}>
        {subtitle && <span>{subtitle}</span>}
        {isExtension && (
          <ExtensionBadge extension={number} size="sm" variant={ExtensionBadgeVariant.LightGray} />
        )}
        {actionsLabel && number && (
          <span className={styles.menu}>
            <PhoneNumberMenu
              {...{ number, isExtension }}
              {...(callee && { callee })}
              ariaLabel={actionsLabel}
            />
          </span>
        )}
      </div>
    </div>
  )
}
