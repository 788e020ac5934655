import { Fragment, useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import type { AdminMenuGroup } from '@/admin/admin-menu'
import { adminSectionPath } from '@/admin/admin-sections'
import { SectionLink } from '@/ui/menu/section-link'
import styles from './admin-menu.module.css'

interface AdminMenuProps {
  groups: AdminMenuGroup[]
  section: string
}

export function AdminMenu({ groups, section }: AdminMenuProps) {
  const { t } = useTranslation()
  const menu = useRef<HTMLElement>(null)
  // In a narrow window the entries are in one scrolling row.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the current entry changes with the section
  useEffect(() => {
    scrollToLink(menu.current?.querySelector('[aria-current]'))
  }, [section])
  return (
    <nav
      ref={menu}
      className={styles.menu}
      aria-label={t('baseSettings.adminSections')}
      // Browsers don't always scroll sideways to a focused link that is partly hidden.
      onFocus={({ target }) => target.matches(':focus-visible') && scrollToLink(target)}
    >
      {groups.map(({ id, label, items }) => (
        <Fragment key={id}>
          {label && <h3 className={styles.label}>{label}</h3>}
          <ul>
            {items.map(({ value, ...entry }) => (
              <li key={value}>
                <SectionLink {...entry} to={adminSectionPath(value)} isCurrent={value === section} />
              </li>
            ))}
          </ul>
        </Fragment>
      ))}
    </nav>
  )
}

function scrollToLink(link: Element | null | undefined): void {
  link?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
}
