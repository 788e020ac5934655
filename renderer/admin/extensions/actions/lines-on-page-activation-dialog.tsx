import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { appToaster, showSuccessToast } from '@/core/announcements/toasts'
import { isInactiveExtension } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { EmergencyAlertRecipientWarning } from '../../deletion/emergency-alert-warning'
import { setLinesActive } from './activate-lines'

const WARNING_MS = 5000

interface BulkActiveDialogProps {
  pbxId: number
  /** The lines on the current page. Other lines are not changed. */
  lines: readonly Extension[]
  /** Whether to activate or deactivate the lines. The dialog is closed while it is `undefined`. */
  targetState: boolean | undefined
  onClose: () => void
}

/** Asks for confirmation, and activates or deactivates all lines of the page. */
export function LinesOnPageActivationDialog({ pbxId, lines, targetState, onClose }: BulkActiveDialogProps) {
  const { t } = useTranslation()
  // Keeps the target after the dialog closes, so its texts stay during the closing animation.
  const [willActivate, setWillActivate] = useState(targetState)
  if (targetState !== undefined && targetState !== willActivate) setWillActivate(targetState)
  const action = willActivate ? 'activate' : 'deactivate'
  const change = useMutation({
    mutationFn: (active: boolean) => setLinesActive(pbxId, lines, active),
    onSuccess: ({ succeeded, failed }, active) => {
      onClose()
      if (failed === 0) {
        showSuccessToast({
          message: t('extensions.toast.success'),
          description: t('extensions.toast.bulkSuccess', {
            count: succeeded,
            suffix: succeeded === 1 ? '' : 's',
            state: t(`extensions.filters.${active ? 'active' : 'inactive'}`),
          }),
        })
      } else {
        appToaster.create({
          type: 'warning',
          title: t('extensions.toast.partialFailure'),
          description: t('extensions.toast.partialFailureDescription', { succeeded, failed }),
          duration: WARNING_MS,
        })
      }
    },
  })
  return (
    <ConfirmDialog
      open={targetState !== undefined}
      maxWidth="480px"
      title={t(`extensions.bulkActiveDialog.${action}Title`)}
      message={t('extensions.bulkActiveDialog.body', { action: t(`extensions.row.${action}`).toLowerCase() })}
      confirmLabel={t(`extensions.bulkActiveDialog.${action}All`)}
      cancelLabel={t('extensions.common.cancel')}
      isLoading={change.isPending}
      onConfirm={() => targetState !== undefined && change.mutate(targetState)}
      onClose={onClose}
    >
      {willActivate === false &&
        lines
          .filter(line => !isInactiveExtension(line))
          .map(({ id, uuid, name, number }) => (
            <EmergencyAlertRecipientWarning key={id} uuid={uuid} name={name || number} />
          ))}
      <p>{t('extensions.bulkActiveDialog.confirmPrompt')}</p>
    </ConfirmDialog>
  )
}
