import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'

interface ConfirmLongParkTimeoutDialogProps {
  open: boolean
  onConfirm: () => void
  onReset: () => void
}

export function ConfirmLongParkTimeoutDialog({
  open,
  onConfirm,
  onReset,
}: ConfirmLongParkTimeoutDialogProps) {
  const { t } = useTranslation()
  return (
    <ConfirmDialog
      open={open}
      title={t('pbxSettings.callParkConfirm.title')}
      message={t('pbxSettings.callParkConfirm.description')}
      confirmLabel={t('pbxSettings.callParkConfirm.confirm')}
      cancelLabel={t('pbxSettings.callParkConfirm.cancel')}
      onConfirm={onConfirm}
      onClose={onReset}
    />
  )
}
