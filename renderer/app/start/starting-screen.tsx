import { useTranslation } from 'react-i18next'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { WholeWindow } from './whole-window'

/** Fills the window until the first page can render. */
export function StartingScreen() {
  const { t } = useTranslation()
  return (
    <WholeWindow isLate>
      <LoadingState title="" ariaLabel={t('loadingSpinner.label')} />
    </WholeWindow>
  )
}
