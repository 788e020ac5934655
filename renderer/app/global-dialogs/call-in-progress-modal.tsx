import { Dialog } from '@ark-ui/react/dialog'
import { PhoneCall } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { EmptyState } from '@/ui/placeholder/empty-state'

/** Shown for actions that must wait until the current call has ended. */
export function CallInProgressModal() {
  const { t } = useTranslation()
  const { open } = useModalState('callInProgressModal')
  const close = () => setModalState('callInProgressModal', { open: false })
  return (
    <ModalDialog
      open={open}
      onClose={close}
      size="sm"
      closeButton={false}
      ariaLabel={t('callInProgressModal.title')}
      footer={
        <VantriButton variant={ButtonVariant.Default_100} onClick={close}>
          {t('callInProgressModal.dismiss')}
        </VantriButton>
      }
    >
      <EmptyState
        icon={<PhoneCall strokeWidth={1} aria-hidden />}
        title={t('callInProgressModal.title')}
        description={
          <Dialog.Description asChild>
            <span>{t('callInProgressModal.message')}</span>
          </Dialog.Description>
        }
      />
    </ModalDialog>
  )
}
