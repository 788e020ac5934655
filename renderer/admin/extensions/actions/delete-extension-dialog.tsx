import { useMutation } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { isNotFoundError } from '@/core/cache/failures'
import { changeRecord } from '@/core/records/changes'
import { removeCachedExtension } from '@/core/records/extensions'
import { ExtensionType } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { FormField } from '@/ui/fields/form-field'
import { findFocusAfterRowRemoval } from '@/ui/list/neighbor-focus'
import { Dropdown } from '@/ui/select/dropdown'
import { type BlockedDeletion, readBlockedDeletion } from '../../deletion/blocked-deletion'
import { BlockedDeletionDialog } from '../../deletion/blocked-deletion-dialog'
import { EmergencyAlertRecipientWarning } from '../../deletion/emergency-alert-warning'

interface DeleteExtensionDialogProps {
  pbxId: number
  /** The extension to delete, and a control in its row. */
  target: { extension: Extension; control: HTMLElement | null } | undefined
  /** The extensions in the list. A deleted line can be replaced by another line wherever it is used. */
  otherExtensions: readonly Extension[]
  onDeleted: (id: number) => void
  onClose: () => void
}

export function DeleteExtensionDialog({
  pbxId,
  target,
  otherExtensions,
  onDeleted,
  onClose,
}: DeleteExtensionDialogProps) {
  const { t } = useTranslation()
  const unnamed = t('extensions.deleteDialog.unnamed')
  // Keeps the extension after the dialog closes, so its name stays during the closing animation.
  const [shown, setShown] = useState(target)
  const [replacementId, setReplacementId] = useState<number | null>(null)
  const [blocked, setBlocked] = useState<BlockedDeletion>()
  if (target && target !== shown) {
    setShown(target)
    setReplacementId(null)
  }
  const focusTarget = useRef<HTMLElement>(undefined)
  const replacementLines =
    shown?.extension.type === ExtensionType.Line
      ? otherExtensions.filter(({ id, type }) => type === ExtensionType.Line && id !== shown.extension.id)
      : []
  const finish = ({ extension, control }: NonNullable<typeof target>) => {
    focusTarget.current = findFocusAfterRowRemoval(control)
    removeCachedExtension(pbxId, extension.id)
    onDeleted(extension.id)
    onClose()
    showSuccessToast({
      message: t('extensions.toast.success'),
      description: t('extensions.toast.deleteSuccess'),
    })
  }
  const deletion = useMutation({
    mutationFn: ({ extension: { id } }: NonNullable<typeof target>) => {
      const { deleteAndReassign, deleteExtension } = getApiFamilies().extensions
      const request =
        replacementId === null
          ? deleteExtension(id)
          : deleteAndReassign(pbxId, id, { reassign_to_extension_id: replacementId })
      return changeRecord('extension', request)
    },
    onSuccess: (_result, deleted) => finish(deleted),
    onError: (failure, deleted) => {
      // Another user has already deleted the extension.
      if (replacementId === null && isNotFoundError(failure)) return finish(deleted)
      const blockedDeletion = readBlockedDeletion(failure)
      if (blockedDeletion) {
        setBlocked(blockedDeletion)
        return onClose()
      }
      showApiErrorToast(failure, {
        title: t('extensions.toast.deleteFailed'),
        defaultDescription: t('extensions.toast.deleteFailedDescription'),
      })
    },
  })
  return (
    <>
      <ConfirmDialog
        open={target !== undefined}
        isDestructive
        title={t('extensions.deleteDialog.title')}
        message={t('extensions.deleteDialog.confirmation', {
          displayName: shown?.extension.name || shown?.extension.number || unnamed,
        })}
        confirmLabel={t('extensions.common.delete')}
        cancelLabel={t('extensions.common.cancel')}
        isLoading={deletion.isPending}
        finalFocusEl={() => focusTarget.current ?? null}
        onConfirm={() => target && deletion.mutate(target)}
        onClose={onClose}
      >
        <EmergencyAlertRecipientWarning uuid={shown?.extension.uuid} />
        {replacementLines.length > 0 && (
          <FormField label={t('extensions.deleteDialog.reassignLabel')} disabled={deletion.isPending}>
            <Dropdown<number | null>
              items={[
                { value: null, content: t('extensions.deleteDialog.deleteWithoutReassigning') },
                ...replacementLines.map(({ id, number, name }) => ({
                  value: id,
                  content: number ? `${number} — ${name || unnamed}` : name || unnamed,
                })),
              ]}
              selectedValue={replacementId}
              onSelect={setReplacementId}
            />
          </FormField>
        )}
      </ConfirmDialog>
      <BlockedDeletionDialog
        title={t('extensions.deleteDialog.blockedTitle')}
        description={t('extensions.deleteDialog.blockedDescription')}
        deletion={blocked}
        finalFocusEl={() => shown?.control?.querySelector('button') ?? null}
        onClose={() => setBlocked(undefined)}
      />
    </>
  )
}
