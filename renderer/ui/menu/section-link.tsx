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

/** One entry of a menu of sections, as the settings and the administration have them. */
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
          {/* Without the space the words in sight would not be those of the name. */}{' '}
          <CountBadge count={badge} variant={CountBadgeVariant.New} />
        </>
      )}
    </Link>
  )
}
