import { openConfirmationDialog } from './confirmation'

/** Opens a dialog that calls `onConfirm` if the user discards the unsaved changes of this tab or others. */
export function confirmLossOfChanges(onConfirm: () => void): void {
  openConfirmationDialog({
    getTexts: t => ({
      title: t('unsavedChangesDialog.title'),
      message: t('unsavedChangesDialog.body'),
      confirmText: t('unsavedChangesDialog.discard'),
      cancelText: t('unsavedChangesDialog.stay'),
    }),
    isDestructive: true,
    onConfirm,
  })
}
