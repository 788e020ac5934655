import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { CountBadge } from '@/ui/badge/count-badge'
import { BetaBadge, NewBadge } from '@/ui/badge/news-badges'
import type { IconComponent } from '@/ui/icons/icon-component'
import { NavButton } from './nav-button'
import styles from './navigation-item.module.css'

const MAX_NAV_COUNT = 999

export interface NavigationItemProps {
  /** The address that the item opens. */
  id: string
  title: string
  icon: IconComponent
  isSelected: boolean
  isCollapsed: boolean
  isBeta?: boolean
  isNew?: boolean
  /** Stays visible at the end of a list that scrolls. */
  isPinned?: boolean
  notificationCount?: number | undefined
  postfixContent?: ReactNode
  onClick: (id: string) => void
}

export function NavigationItem({
  id,
  title,
  icon,
  isSelected,
  isCollapsed,
  isBeta = false,
  isNew = false,
  isPinned = false,
  notificationCount,
  postfixContent,
  onClick,
}: NavigationItemProps) {
  const { t } = useTranslation()
  const count = formatNavCount(notificationCount)
  const countText = count && t('a11y.nav.notificationCount', { replace: { count } })
  return (
    <li className={isPinned ? styles.pinned : undefined}>
      <NavButton
        icon={icon}
        title={title}
        isCollapsed={isCollapsed}
        isSelected={isSelected}
        iconBadge={isCollapsed && count && <CountBadge aria-hidden size="dot" className={styles.dot} />}
        aria-current={isSelected ? 'page' : undefined}
        onClick={() => onClick(id)}
        {...(countText && { 'aria-label': `${title}, ${countText}` })}
      >
        {!isCollapsed && count && (
          <>
            {/* Without the space, the visible text would differ from the accessible name. */}{' '}
            <CountBadge aria-hidden count={count} />
          </>
        )}
        {isBeta && <BetaBadge />}
        {isNew && <NewBadge />}
        {!isCollapsed && postfixContent}
      </NavButton>
    </li>
  )
}

function formatNavCount(count = 0): string | undefined {
  if (count <= 0) return undefined
  return count > MAX_NAV_COUNT ? `${MAX_NAV_COUNT}+` : String(count)
}
