import { ArrowLeft } from 'lucide-react'
import type { ReactNode } from 'react'
import type { RecordFormState } from '@/ui/fields/record-form'
import { useUnsavedChangesGuard } from '@/ui/fields/use-unsaved-changes-guard'
import { IconButton, IconButtonVariant } from '../button/icon-button'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { UnsavedChangesDialog } from '../dialog/unsaved-changes-dialog'
import { AlertBanner } from '../text/alert-banner'
import styles from './form-page.module.css'

export interface FormPageProps {
  form: Pick<RecordFormState<object>, 'id' | 'submit' | 'isSaving' | 'hasChanges' | 'generalError'>
  title: string
  /** Buttons for other actions on the record, shown at the end of the title's line. */
  actions?: ReactNode
  /** Information for the user, shown above the fields. */
  notice?: ReactNode
  /** Without it, there is no save button, as in read-only forms. */
  saveLabel?: string | undefined
  /** Additional save buttons. The form's `save` receives the `value` of the pressed one. */
  otherSaveButtons?: readonly { value: string; label: string }[]
  /** False makes the save buttons look disabled. They still submit the form, which then shows what is missing. */
  canSave?: boolean
  /** Reasons why the form cannot be saved. Shown above the buttons, to be visible in long forms too. */
  obstacles?: ReactNode
  cancelLabel: string
  /** Accessible name of a back button beside the title, which does the same as the cancel button. */
  backLabel?: string
  /** Must open another page. If there are unsaved changes, the user is asked first. */
  onCancel: () => void
  /** The fields, with or without cards around them. */
  children: ReactNode
}

/** A page with a form for one record. */
export function FormPage({
  form,
  title,
  actions,
  notice,
  saveLabel,
  otherSaveButtons = [],
  canSave = true,
  obstacles,
  cancelLabel,
  backLabel,
  onCancel,
  children,
}: FormPageProps) {
  const { blocker } = useUnsavedChangesGuard(form.hasChanges)
  return (
    <form id={form.id} className={styles.page} aria-label={title} noValidate onSubmit={form.submit}>
      <header className={styles.header}>
        {backLabel && (
          <IconButton
            actionIcon={ArrowLeft}
            variant={IconButtonVariant.Default_100}
            tooltipText={backLabel}
            onClick={onCancel}
          />
        )}
        <h2>{title}</h2>
        {actions && <div className={styles.actions}>{actions}</div>}
      </header>
      {notice && <AlertBanner type="primary">{notice}</AlertBanner>}
      {form.generalError && <AlertBanner role="alert">{form.generalError}</AlertBanner>}
      {children}
      <footer className={styles.footer}>
        {obstacles && (
          <AlertBanner role="alert" className={styles.obstacles}>
            {obstacles}
          </AlertBanner>
        )}
        <VantriButton variant={ButtonVariant.Default_100} disabled={form.isSaving} onClick={onCancel}>
          {cancelLabel}
        </VantriButton>
        {saveLabel &&
          [{ value: '', label: saveLabel }, ...otherSaveButtons].map(({ value, label }) => (
            <VantriButton
              key={value}
              type="submit"
              value={value}
              aria-disabled={!canSave || undefined}
              isLoading={form.isSaving}
            >
              {label}
            </VantriButton>
          ))}
      </footer>
      <UnsavedChangesDialog blocker={blocker} />
    </form>
  )
}
