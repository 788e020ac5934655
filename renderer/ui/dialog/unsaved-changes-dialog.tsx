import { useTranslation } from 'react-i18next'
import { useUnsavedChangesGuard } from '../fields/use-unsaved-changes-guard'
import { ConfirmDialog } from './confirm-dialog'

interface UnsavedChangesDialogProps {
  /** The blocker that `useUnsavedChangesGuard` or the router's `useBlocker` returns. */
  blocker: { state: string; proceed?: (() => void) | undefined; reset?: (() => void) | undefined }
}

/** Asks whether to discard unsaved changes when the user leaves the page or closes the form. */
export function UnsavedChangesDialog({ blocker }: UnsavedChangesDialogProps) {
  const { t } = useTranslation()
  return (
    <ConfirmDialog
      open={blocker.state === 'blocked'}
      title={t('unsavedChangesDialog.title')}
      message={t('unsavedChangesDialog.body')}
      cancelLabel={t('unsavedChangesDialog.stay')}
      confirmLabel={t('unsavedChangesDialog.discard')}
      isDestructive
      onConfirm={() => blocker.proceed?.()}
      onClose={() => blocker.reset?.()}
    />
  )
}

/**
 * Keeps unsaved changes in a dialog from being lost. Render it only while there are any, because the router supports only
 * one blocker and a page can have several dialogs.
 */
export function UnsavedChangesGuard() {
  const { blocker } = useUnsavedChangesGuard(true)
  return <UnsavedChangesDialog blocker={blocker} />
}
