import type { MouseEvent } from 'react'
import { Link } from 'react-router'
import { CountBadge, CountBadgeVariant } from '../badge/count-badge'
import type { IconComponent } from '../icons/icon-component'
import styles from './section-link.module.css'

interface SectionLinkProps {
  to: string
  label: string
  icon: IconComponent
  badge?: string | undefined
  isCurrent: boolean
  onClick?: (event: MouseEvent) => void
}

/** A link in the navigation of the settings or the administration. */
export function SectionLink({ to, label, icon: Icon, badge, isCurrent, onClick }: SectionLinkProps) {
  return (
    <Link
      to={to}
      title={label}
      className={styles.link}
      aria-current={isCurrent ? 'page' : undefined}
      onClick={onClick}
    >
      <Icon aria-hidden className={styles.icon} />
      <span className={styles.label}>{label}</span>
      {badge && (
        <>
          {/* Without the space, the accessible name would join the label and the badge into one word. */}{' '}
          <CountBadge count={badge} variant={CountBadgeVariant.New} />
        </>
      )}
    </Link>
  )
}
