import { useMutation } from '@tanstack/react-query'
import { type FormEvent, useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { changeRecord } from '@/core/records/changes'
import type { LineMassEdit } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { UnsavedChangesGuard } from '@/ui/dialog/unsaved-changes-dialog'
import type { RowSelectionStore } from '@/ui/list/row-selection'
import { LineMassEditFormFields, NO_LINE_CHANGES, toLineMassEdit } from './mass-edit-fields'

interface MassEditSheetProps {
  pbxId: number
  selection: RowSelectionStore<Extension>
  open: boolean
  onClose: () => void
}

/** Sets the same caller ID, local presence, codec or location for the selected lines. */
export function LineMassEditSheet({ pbxId, selection, open, onClose }: MassEditSheetProps) {
  const { t } = useTranslation()
  const formId = useId()
  const [selectedValues, setSelectedValues] = useState(NO_LINE_CHANGES)
  const close = () => {
    setSelectedValues(NO_LINE_CHANGES)
    onClose()
  }
  const change = useMutation({
    mutationFn: (fields: LineMassEdit) => {
      const extension_ids = selection.entries.map(({ id }) => id)
      const body = { pbx_id: pbxId, extension_ids, ...fields }
      return changeRecord('extension', getApiFamilies().extensions.massEdit(pbxId, body))
    },
    onSuccess: ({ updated = 0 }) => {
      close()
      const values = { count: updated, suffix: updated === 1 ? '' : 's' }
      showSuccessToast({
        message: t('extensions.toast.success'),
        description: t('extensions.toast.massEditSuccess', values),
      })
    },
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('extensions.toast.massEditFailed'),
        defaultDescription: t('extensions.toast.massEditFailedDescription'),
      }),
  })
  const fields = toLineMassEdit(selectedValues)
  const hasChanges = Object.keys(fields).length > 0
  const submit = (event: FormEvent) => {
    event.preventDefault()
    if (!hasChanges || change.isPending) return
    change.mutate(fields)
    setSelectedValues(NO_LINE_CHANGES)
  }
  return (
    <ModalDialog
      open={open}
      size="side"
      title={t('extensions.massEdit.title')}
      closeDisabled={change.isPending}
      onClose={close}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} disabled={change.isPending} onClick={close}>
            {t('extensions.common.cancel')}
          </VantriButton>
          <VantriButton type="submit" form={formId} disabled={!hasChanges} isLoading={change.isPending}>
            {t('extensions.common.apply')}
          </VantriButton>
        </>
      }
    >
      {(hasChanges || change.isPending) && <UnsavedChangesGuard />}
      <form id={formId} noValidate onSubmit={submit}>
        <LineMassEditFormFields
          pbxId={pbxId}
          selection={selection}
          selectedValues={selectedValues}
          onChange={setSelectedValues}
          disabled={change.isPending}
        />
      </form>
    </ModalDialog>
  )
}
