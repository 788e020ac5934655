import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Tooltip } from '@/ui/button/tooltip'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import type { CurrentHotel } from '../records/hotel'
import { useResetAllRooms } from '../records/rooms'

export function ResetRoomsToDirtyButton({ hotel }: { hotel: CurrentHotel }) {
  const { t } = useTranslation()
  const reset = useResetAllRooms(hotel)
  const [isConfirming, setIsConfirming] = useState(false)
  return (
    <>
      <Tooltip content={t('hotels.dashboard.resetAllRooms.tooltip', 'Resets all rooms to Dirty')}>
        <VantriButton
          variant={ButtonVariant.Destructive_300}
          size="sm"
          isLoading={reset.isPending}
          onClick={() => setIsConfirming(true)}
        >
          {t('hotels.dashboard.resetAllRooms.buttonShort', 'Reset')}
        </VantriButton>
      </Tooltip>
      <ConfirmDialog
        open={isConfirming}
        isDestructive
        title={t('hotels.dashboard.resetAllRooms.title')}
        message={t('hotels.dashboard.resetAllRooms.description')}
        confirmLabel={t('hotels.dashboard.resetAllRooms.confirm')}
        cancelLabel={t('hotels.dialogs.cancel')}
        onClose={() => setIsConfirming(false)}
        onConfirm={() => {
          setIsConfirming(false)
          reset.mutate()
        }}
      />
    </>
  )
}
