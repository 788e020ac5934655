import { useTranslation } from 'react-i18next'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { FullWindowLayout } from './full-window-layout'

/** Fills the window until the first page can render. */
export function StartingScreen() {
  const { t } = useTranslation()
  return (
    <FullWindowLayout isDelayed>
      <LoadingState title="" ariaLabel={t('loadingSpinner.label')} />
    </FullWindowLayout>
  )
}
