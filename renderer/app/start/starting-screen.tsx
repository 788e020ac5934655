import { useTranslation } from 'react-i18next'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { classNames } from '@/ui/theme/class-names'
import styles from './whole-window.module.css'

/** Fills the window until its first screen can be drawn. */
export function StartingScreen() {
  const { t } = useTranslation()
  return (
    <main className={classNames(styles.window, styles.late)}>
      <LoadingState title="" ariaLabel={t('loadingSpinner.label')} />
    </main>
  )
}
