// Emails and notifications link to this page. It opens the updates page of the desktop app.
import '@/core/texts/all-texts'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { launchAppLink, toAppLink } from '@/core/desktop/app-links'
import { VantriButton } from '@/ui/button/vantri-button'
import { DesktopAppOpenedLayout } from './desktop-app-opened-layout'

export function OpenAppPage() {
  const { t } = useTranslation()
  const [search] = useSearchParams()
  const link = toUpdatesAppLink(search.get('to'))
  // `link` is a string, so rendering again with the same query launches nothing. The effect
  // returns the result of the call, so `launchAppLink` must return either nothing or a cleanup
  // function.
  useEffect(() => launchAppLink(link), [link])
  return (
    <DesktopAppOpenedLayout title={t('openApp.title')}>
      <p>{t('openApp.subtitle')}</p>
      <p>{t('openApp.closeHint')}</p>
      <VantriButton onClick={() => launchAppLink(link)}>{t('openApp.openButton')}</VantriButton>
    </DesktopAppOpenedLayout>
  )
}

/**
 * The query only chooses between two fixed addresses and never becomes part of the link. A missing
 * or unknown `to` gives the one with `?check`.
 */
function toUpdatesAppLink(target: string | null): string {
  return toAppLink(target === 'release-notifications' ? '/settings/updates' : '/settings/updates?check')
}
