import { useTranslation } from 'react-i18next'
import { StatusBadge } from '@/ui/badge/status-badge'

/** Shows the status of a wake-up call. Unknown statuses are shown as scheduled. */
export function WakeupStatusBadge({ status }: { status: string }) {
  const { t } = useTranslation()
  const scheduled = { label: t('hotels.wakeupStatus.scheduled'), colorPalette: 'blue' } as const
  return (
    <StatusBadge
      status={status}
      config={{
        tried: { label: t('hotels.wakeupStatus.tried'), colorPalette: 'orange' },
        cleared: { label: t('hotels.wakeupStatus.cleared'), colorPalette: 'blue' },
        canceled: { label: t('hotels.wakeupStatus.canceled'), colorPalette: 'gray' },
      }}
      fallback={scheduled}
    />
  )
}
