import { useTranslation } from 'react-i18next'
import { StatusBadge } from '@/ui/badge/status-badge'

/** A status that only later services know counts as scheduled. */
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
