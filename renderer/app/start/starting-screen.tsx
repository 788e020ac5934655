import { useTranslation } from 'react-i18next'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { FullWindowMessage } from './full-window-message'

/** Fills the window until the first page can render. */
export function StartingScreen() {
  const { t } = useTranslation()
  return (
    <FullWindowMessage isDelayed>
      <LoadingState title="" ariaLabel={t('loadingSpinner.label')} />
    </FullWindowMessage>
  )
}
