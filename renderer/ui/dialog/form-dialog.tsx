import { type ReactNode, useEffect, useState } from 'react'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import type { RecordForm } from '../form/record-form'
import { Loaded, type LoadedProps } from '../placeholder/loaded'
import { AlertBanner } from '../text/alert-banner'
import styles from './form-dialog.module.css'
import { ModalDialog, type ModalDialogProps } from './modal-dialog'
import { UnsavedChangesDialog } from './unsaved-changes-dialog'
import { useLeaveQuestion } from './use-leave-question'

interface FormDialogProps
  extends Pick<
    ModalDialogProps,
    'open' | 'title' | 'description' | 'size' | 'maxWidth' | 'look' | 'finalFocusEl'
  > {
  form: Pick<
    RecordForm<object>,
    'id' | 'submit' | 'isSaving' | 'hasChanges' | 'refusal' | 'change' | 'forget'
  >
  /** What has to be known before anything can be changed. */
  queries?: readonly LoadedProps<unknown>['query'][]
  saveLabel: string
  /** False while the button looks switched off. It can be pressed all the same, and says what is missing. */
  canSave?: boolean
  cancelLabel: string
  /** How it goes on after the save: a checkbox beside the buttons. */
  choice?: ReactNode
  /** Stands beside the buttons, and is spoken. */
  note?: ReactNode
  /** Nothing is left to lose. */
  onClose: () => void
  /** The fields. */
  children: ReactNode
}

/** The dialog in which somebody fills in a form. Each opening starts it anew. */
export function FormDialog(properties: FormDialogProps) {
  const { open, form } = properties
  const [isThere, setIsThere] = useState(open)
  if (open && !isThere) setIsThere(true)
  const { change } = form
  // Opened again before it has faded away, it would still show what was saved last.
  useEffect(() => {
    if (open) change({})
  }, [open, change])
  const start = () => {
    setIsThere(false)
    form.forget()
  }
  // The router asks one form only, and several dialogs of a page wait for their turn.
  return isThere && <OpenForm {...properties} onExitComplete={start} />
}

function OpenForm({
  form,
  queries = [],
  saveLabel,
  canSave = true,
  cancelLabel,
  choice,
  note,
  onClose,
  children,
  ...dialog
}: FormDialogProps & Pick<ModalDialogProps, 'onExitComplete'>) {
  const { leave, blocker } = useLeaveQuestion(form.hasChanges)
  const close = () =>
    leave(() => {
      form.forget()
      onClose()
    })
  const awaited = queries.find(({ data }) => data === undefined)
  const shown = awaited ?? queries[0]
  const isKnown = awaited === undefined
  useEffect(() => {
    if (isKnown) focusFirstField(form.id)
  }, [isKnown, form.id])
  return (
    <>
      <ModalDialog
        look="kit"
        {...dialog}
        onClose={close}
        closeDisabled={form.isSaving}
        footer={
          <>
            <p role="status" className={styles.note}>
              {note}
            </p>
            {choice}
            <VantriButton variant={ButtonVariant.Default_100} disabled={form.isSaving} onClick={close}>
              {cancelLabel}
            </VantriButton>
            <VantriButton
              type="submit"
              form={form.id}
              disabled={!isKnown}
              aria-disabled={!canSave || undefined}
              isLoading={form.isSaving}
            >
              {saveLabel}
            </VantriButton>
          </>
        }
      >
        <form id={form.id} className={styles.form} noValidate onSubmit={form.submit}>
          {form.refusal && <AlertBanner role="alert">{form.refusal}</AlertBanner>}
          {shown ? <Loaded query={shown}>{() => children}</Loaded> : children}
        </form>
      </ModalDialog>
      <UnsavedChangesDialog blocker={blocker} />
    </>
  )
}

/** The fields may come after the dialog has looked for one, and found a button. Before that it finds them by itself. */
function focusFirstField(formId: string): void {
  const form = document.getElementById(formId)
  const hasDialogFocus = form?.closest('[role="dialog"]')?.contains(document.activeElement)
  if (!hasDialogFocus || form?.contains(document.activeElement)) return
  const field = form?.querySelector<HTMLElement>(':is(input, textarea, button):enabled')
  field?.focus()
  // As the dialog does: what is typed takes the place of the text.
  if (field instanceof HTMLInputElement) field.select()
}
