import { CircleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useNavigate, useRouteError } from 'react-router'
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
  if (isMissingScript(error)) {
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
        title={readMessage(error) || t('resourceErrorBoundary.defaultMessage')}
        action={
          <VantriButton onClick={() => navigate(getCurrentRouteRoot(), { replace: true })}>
            {t('resourceErrorBoundary.takeMeBack')}
          </VantriButton>
        }
      />
    </div>
  )
}

function readMessage(error: unknown): string | undefined {
  const message = typeof error === 'object' && error !== null ? Reflect.get(error, 'message') : undefined
  return typeof message === 'string' ? message : undefined
}
