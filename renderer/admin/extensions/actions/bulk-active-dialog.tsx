import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { appToaster, showSuccessToast } from '@/core/page/toasts'
import type { Extension } from '@/core/service/extensions'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { activateLines } from './activate-lines'

const WARNING_MS = 5000

interface BulkActiveDialogProps {
  pbxId: number
  /** Those that the page has loaded: others are left alone. */
  lines: readonly Extension[]
  /** Whether they are to be in service; undefined while nobody asks. */
  target: boolean | undefined
  onClose: () => void
}

/** Puts all lines of the page in or out of service, after a question. */
export function BulkActiveDialog({ pbxId, lines, target, onClose }: BulkActiveDialogProps) {
  const { t } = useTranslation()
  // It keeps its words while it fades away.
  const [isActivated, setIsActivated] = useState(target)
  if (target !== undefined && target !== isActivated) setIsActivated(target)
  const step = isActivated ? 'activate' : 'deactivate'
  const change = useMutation({
    mutationFn: (active: boolean) => activateLines(pbxId, lines, active),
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
      open={target !== undefined}
      maxWidth="480px"
      title={t(`extensions.bulkActiveDialog.${step}Title`)}
      message={t('extensions.bulkActiveDialog.body', { action: t(`extensions.row.${step}`).toLowerCase() })}
      confirmLabel={t(`extensions.bulkActiveDialog.${step}All`)}
      cancelLabel={t('extensions.common.cancel')}
      isLoading={change.isPending}
      onConfirm={() => target !== undefined && change.mutate(target)}
      onClose={onClose}
    >
      <p>{t('extensions.bulkActiveDialog.confirmPrompt')}</p>
    </ConfirmDialog>
  )
}
