import { CircleAlert } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useRouteError } from 'react-router'
import { captureException } from '@/core/logging/crash-reports'
import { isMissingScriptError, reloadPageIfOnline } from '@/core/page/missing-script'
import { getCurrentRouteRoot } from '@/core/page/route-root'
import { VantriButton } from '@/ui/button/vantri-button'
import { ErrorState } from '@/ui/placeholder/error-state'
import { hasNewWebAppVersion } from '../updates/web-app-version'
import styles from './resource-error-boundary.module.css'

/** Replaces a page that failed to load or to render. */
export function ResourceErrorBoundary() {
  const error = useRouteError()
  const { t } = useTranslation()
  const navigate = useNavigate()
  const icon = <CircleAlert strokeWidth={1} aria-hidden />
  const hasCrashed = !isMissingScriptError(error)
  useEffect(() => {
    if (hasCrashed) captureException(error)
  }, [error, hasCrashed])
  if (!hasCrashed) {
    return (
      <div className={styles.panel}>
        <MissingScript />
      </div>
    )
  }
  return (
    <div className={styles.panel}>
      <ErrorState
        icon={icon}
        title={t('resourceErrorBoundary.defaultMessage')}
        action={
          <VantriButton onClick={() => navigate(getCurrentRouteRoot(), { replace: true })}>
            {t('resourceErrorBoundary.takeMeBack')}
          </VantriButton>
        }
      />
    </div>
  )
}

/** Shown if the script of a page is missing, after a release or during an outage. */
function MissingScript() {
  const { t } = useTranslation()
  const [hasNewVersion, setHasNewVersion] = useState(false)
  useEffect(() => {
    void hasNewWebAppVersion().then(setHasNewVersion)
  }, [])
  return (
    <ErrorState
      icon={<CircleAlert strokeWidth={1} aria-hidden />}
      title={t(hasNewVersion ? 'appVersionBanner.webUpdateAvailable' : 'common.genericError')}
      {...(hasNewVersion && { retryLabel: t('appVersionBanner.updateNow') })}
      onRetry={reloadPageIfOnline}
    />
  )
}
