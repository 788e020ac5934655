import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { ErrorState } from '@/ui/placeholder/error-state'
import type { DeviceFieldOptions } from './use-device-options'

/** An error above the form if its options failed to load. The form stays visible with the entered values. */
export function DeviceOptionsErrorBanner({
  options: { hasFailed, refetchFailed },
}: {
  options: DeviceFieldOptions
}) {
  const { t } = useTranslation()
  if (!hasFailed) return null
  const retry = async () => {
    const button = document.activeElement
    const container = button?.closest<HTMLElement>('main, [role="dialog"]')
    if (!(await refetchFailed())) announce(t('common.genericError'), 'assertive')
    // The button disappears, so the page or dialog around it gets the focus.
    else if (document.activeElement === button || document.activeElement === document.body) container?.focus()
  }
  return <ErrorState layout="alert" title={t('common.genericError')} onRetry={() => void retry()} />
}
