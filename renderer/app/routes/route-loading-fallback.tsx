import { useTranslation } from 'react-i18next'

/** Stands in for a page that is fetched on its first visit. */
export function RouteLoadingFallback() {
  const { t } = useTranslation()
  return <div>{t('router.loadingContent')}</div>
}
