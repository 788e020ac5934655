import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'

interface ConfirmParkTimeoutDialogProps {
  open: boolean
  onConfirm: () => void
  onReset: () => void
}

export function ConfirmParkTimeoutDialog({ open, onConfirm, onReset }: ConfirmParkTimeoutDialogProps) {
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
