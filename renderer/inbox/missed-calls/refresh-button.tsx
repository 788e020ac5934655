import { RefreshCw } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showErrorToast } from '@/core/announcements/toasts'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'

const COOLDOWN_MS = 5_000

interface RefreshButtonProps {
  isLoading: boolean
  refetch: () => Promise<{ isError: boolean }>
}

/** Refetches the calls. It is disabled for a few seconds afterwards, to limit the number of requests. */
export function RefreshMissedCallsButton({ isLoading, refetch }: RefreshButtonProps) {
  const { t } = useTranslation()
  const [isCoolingDown, setIsCoolingDown] = useState(false)
  useEffect(() => {
    if (!isCoolingDown) return
    const timer = setTimeout(() => setIsCoolingDown(false), COOLDOWN_MS)
    return () => clearTimeout(timer)
  }, [isCoolingDown])
  const refresh = async () => {
    setIsCoolingDown(true)
    if ((await refetch()).isError) showErrorToast({ message: t('common.genericError') })
  }
  return (
    <IconButton
      variant={IconButtonVariant.Default_200}
      actionIcon={RefreshCw}
      tooltipText={t('missedCalls.refresh')}
      disabled={isLoading || isCoolingDown}
      onClick={refresh}
    />
  )
}
