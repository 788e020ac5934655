// Stands in for every screen that is still to come.
import { useTranslation } from 'react-i18next'
import { useLocation } from 'react-router'
import { useAuthentication } from '@/core/session/use-authentication'
import { VantriButton } from '@/ui/button/vantri-button'
import { EmptyState } from '@/ui/placeholder/empty-state'

export function NotBuiltPage() {
  const { pathname } = useLocation()
  const { t } = useTranslation()
  const { isUserLoggedIn, logout } = useAuthentication()
  return (
    <EmptyState
      title="Not built yet"
      description={pathname}
      action={isUserLoggedIn && <VantriButton onClick={logout}>{t('accountButton.logOut')}</VantriButton>}
    />
  )
}
