import { type ReactNode, useEffect, useState } from 'react'
import type { RecordFormState } from '@/ui/fields/record-form'
import { QueryContent, type QueryContentProps } from '@/ui/placeholder/query-content'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { useUnsavedChangesGuard } from '../fields/use-unsaved-changes-guard'
import { AlertBanner } from '../text/alert-banner'
import styles from './form-dialog.module.css'
import { ModalDialog, type ModalDialogProps } from './modal-dialog'
import { UnsavedChangesDialog } from './unsaved-changes-dialog'

interface FormDialogProps
  extends Pick<
    ModalDialogProps,
    'open' | 'title' | 'description' | 'size' | 'maxWidth' | 'appearance' | 'finalFocusEl'
  > {
  form: Pick<
    RecordFormState<object>,
    'id' | 'submit' | 'isSaving' | 'hasChanges' | 'generalError' | 'change' | 'discardChanges'
  >
  /** Queries that must have loaded before the fields are shown. */
  queries?: readonly QueryContentProps<unknown>['query'][]
  saveLabel: string
  /** False makes the save button look disabled. It still submits the form, which then shows what is missing. */
  canSave?: boolean
  cancelLabel: string
  /** A control beside the buttons for what happens after saving, such as a checkbox. */
  footerControl?: ReactNode
  /** Shown beside the buttons and announced by screen readers. */
  note?: ReactNode
  /** Called when the dialog can close: there are no changes, or the user has discarded them. */
  onClose: () => void
  /** The fields. */
  children: ReactNode
}

/** A dialog with a form. The form starts without changes each time the dialog opens. */
export function FormDialog(properties: FormDialogProps) {
  const { open, form } = properties
  const [isMounted, setIsMounted] = useState(open)
  if (open && !isMounted) setIsMounted(true)
  const { change } = form
  // Without this, a dialog that opens again during its closing animation would show the values that were saved last.
  useEffect(() => {
    if (open) change({})
  }, [open, change])
  const handleExit = () => {
    setIsMounted(false)
    form.discardChanges()
  }
  // A closed dialog is unmounted, because the router supports only one blocker and a page can have several dialogs.
  return isMounted && <OpenForm {...properties} onExitComplete={handleExit} />
}

function OpenForm({
  form,
  queries = [],
  saveLabel,
  canSave = true,
  cancelLabel,
  footerControl,
  note,
  onClose,
  children,
  ...dialog
}: FormDialogProps & Pick<ModalDialogProps, 'onExitComplete'>) {
  const { leave, blocker } = useUnsavedChangesGuard(form.hasChanges)
  const close = () =>
    leave(() => {
      form.discardChanges()
      onClose()
    })
  const pendingQuery = queries.find(({ data }) => data === undefined)
  const shownQuery = pendingQuery ?? queries[0]
  const hasLoaded = pendingQuery === undefined
  useEffect(() => {
    if (hasLoaded) focusFirstField(form.id)
  }, [hasLoaded, form.id])
  return (
    <>
      <ModalDialog
        appearance="kit"
        {...dialog}
        onClose={close}
        closeDisabled={form.isSaving}
        footer={
          <>
            <p role="status" className={styles.note}>
              {note}
            </p>
            {footerControl}
            <VantriButton variant={ButtonVariant.Default_100} disabled={form.isSaving} onClick={close}>
              {cancelLabel}
            </VantriButton>
            <VantriButton
              type="submit"
              form={form.id}
              disabled={!hasLoaded}
              aria-disabled={!canSave || undefined}
              isLoading={form.isSaving}
            >
              {saveLabel}
            </VantriButton>
          </>
        }
      >
        <form id={form.id} className={styles.form} noValidate onSubmit={form.submit}>
          {form.generalError && <AlertBanner role="alert">{form.generalError}</AlertBanner>}
          {shownQuery ? <QueryContent query={shownQuery}>{() => children}</QueryContent> : children}
        </form>
      </ModalDialog>
      <UnsavedChangesDialog blocker={blocker} />
    </>
  )
}

/**
 * Focuses the first field once the fields have loaded. If they load late, the dialog has focused a button by then.
 * Otherwise it finds the field itself.
 */
function focusFirstField(formId: string): void {
  const form = document.getElementById(formId)
  const hasDialogFocus = form?.closest('[role="dialog"]')?.contains(document.activeElement)
  if (!hasDialogFocus || form?.contains(document.activeElement)) return
  const field = form?.querySelector<HTMLElement>(':is(input, textarea, button):enabled')
  field?.focus()
  // The text is selected, as when the dialog focuses a field itself, so that typing replaces it.
  if (field instanceof HTMLInputElement) field.select()
}
