import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Blocker } from 'react-router'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'

interface LeaveEditorDialogProps {
  blocker: Blocker
  canSave: boolean
  save: () => Promise<boolean>
}

/** Asks before the user leaves unsaved changes, and offers to save them first. */
export function LeaveEditorDialog({ blocker, canSave, save }: LeaveEditorDialogProps) {
  const { t } = useTranslation()
  const [isSaving, setIsSaving] = useState(false)
  const stay = () => blocker.reset?.()
  const saveAndLeave = async () => {
    setIsSaving(true)
    const isSaved = await save()
    setIsSaving(false)
    if (isSaved) blocker.proceed?.()
    else blocker.reset?.()
  }
  return (
    <ModalDialog
      open={blocker.state === 'blocked'}
      size="sm"
      role="alertdialog"
      title={t('switchboard.edit.unsavedChanges.title')}
      closeDisabled={isSaving}
      onClose={stay}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} disabled={isSaving} onClick={stay} data-autofocus>
            {t('switchboard.edit.unsavedChanges.stay')}
          </VantriButton>
          <VantriButton disabled={!canSave} isLoading={isSaving} onClick={saveAndLeave}>
            {t('switchboard.edit.unsavedChanges.save')}
          </VantriButton>
          <VantriButton
            variant={ButtonVariant.Destructive_300}
            disabled={isSaving}
            onClick={() => blocker.proceed?.()}
          >
            {t('switchboard.edit.unsavedChanges.leave')}
          </VantriButton>
        </>
      }
    >
      <p>{t('switchboard.edit.unsavedChanges.body')}</p>
    </ModalDialog>
  )
}
