import { useTranslation } from 'react-i18next'

/** Shown while the script of a page is loading. */
export function RouteLoadingFallback() {
  const { t } = useTranslation()
  return <div>{t('router.loadingContent')}</div>
}
