import { useTranslation } from 'react-i18next'
import { AppRoute } from '@/core/page/app-route'
import { useAppVersion } from '@/core/platform/use-app-version'
import { UpdateCheckButton } from '@/ui/desktop-app/update-check-button'
import { SectionLink } from '@/ui/menu/section-link'
import styles from './settings-menu.module.css'
import { type SettingsMenuEntry, useAllSettingsMenuEntries } from './use-all-settings-menu-entries'

interface SettingsMenuProps {
  section: string
  onSelect: (entry: SettingsMenuEntry) => void
}

export function SettingsMenu({ section, onSelect }: SettingsMenuProps) {
  const { t } = useTranslation()
  const version = useAppVersion()
  const entries = useAllSettingsMenuEntries().filter(entry => !entry.hideInMenu)
  return (
    <nav className={styles.menu} aria-label={t('nav.settings')}>
      <h2 className={styles.header}>{t('nav.settings')}</h2>
      <ul>
        {entries.map(entry => (
          <li key={entry.value}>
            <SectionLink
              to={`${AppRoute.SETTINGS}/${entry.value}`}
              label={entry.label}
              icon={entry.icon}
              badge={entry.badge}
              isCurrent={entry.value === section}
              onClick={() => onSelect(entry)}
            />
          </li>
        ))}
      </ul>
      <div className={styles.end}>
        <UpdateCheckButton />
        <p className={styles.version}>v{version}</p>
      </div>
    </nav>
  )
}
