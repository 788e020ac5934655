import { Search } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import styles from './empty-search-results.module.css'

/** Replaces a list if the search has no results. */
export function EmptySearchResults({ search = '' }: { search?: string }) {
  const { t } = useTranslation()
  return (
    <div className={styles.notice} role="status">
      <span className={styles.icon}>
        <Search size={48} aria-hidden />
      </span>
      <strong>{t('emptySearch.shoot')}</strong>
      <span>{t('emptySearch.nothingIsMatching')}</span>
      <strong className={styles.searched}>{`"${search}"`}</strong>
      <span>{t('emptySearch.didYouSpellItRight')}</span>
    </div>
  )
}
