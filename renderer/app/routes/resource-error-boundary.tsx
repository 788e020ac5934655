import { CircleAlert } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useRouteError } from 'react-router'
import { captureException } from '@/core/logging/crash-reports'
import { isMissingScript, startAnew } from '@/core/page/missing-script'
import { getCurrentRouteRoot } from '@/core/page/route-root'
import { VantriButton } from '@/ui/button/vantri-button'
import { ErrorState } from '@/ui/placeholder/error-state'
import styles from './resource-error-boundary.module.css'

/** Stands in for a screen that failed to load or to draw. */
export function ResourceErrorBoundary() {
  const error = useRouteError()
  const { t } = useTranslation()
  const navigate = useNavigate()
  const icon = <CircleAlert strokeWidth={1} aria-hidden />
  const hasCrashed = !isMissingScript(error)
  useEffect(() => {
    if (hasCrashed) captureException(error)
  }, [error, hasCrashed])
  if (!hasCrashed) {
    return (
      <div className={styles.panel}>
        <ErrorState icon={icon} title={t('common.genericError')} t={t} onRetry={startAnew} />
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
