import { ArrowLeft } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton, IconButtonVariant } from '../button/icon-button'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { UnsavedChangesDialog } from '../dialog/unsaved-changes-dialog'
import { useLeaveQuestion } from '../dialog/use-leave-question'
import type { RecordForm } from '../form/record-form'
import { AlertBanner } from '../text/alert-banner'
import styles from './form-page.module.css'

export interface FormPageProps {
  form: Pick<RecordForm<object>, 'id' | 'submit' | 'isSaving' | 'hasChanges' | 'refusal'>
  title: string
  /** What else can be done with the record, at the end of the title's line. */
  actions?: ReactNode
  /** What somebody should know before they begin. */
  notice?: ReactNode
  /** Without one there is nothing to save: the form is only read. */
  saveLabel?: string | undefined
  /** More buttons that save; the form's `save` is told the value of the pressed one. */
  otherSaves?: readonly { value: string; label: string }[]
  /** False while the button looks switched off. It can be pressed all the same, and says what is missing. */
  canSave?: boolean
  /** Stands above the buttons, where it is seen however long the form is. */
  obstacles?: ReactNode
  cancelLabel: string
  /** For an arrow beside the title, which leads where "Cancel" does. */
  backLabel?: string
  /** Leads to another page, which the router asks about while there are changes. */
  onCancel: () => void
  /** The fields, in cards or by themselves. */
  children: ReactNode
}

/** A page that is a form over one record. */
export function FormPage({
  form,
  title,
  actions,
  notice,
  saveLabel,
  otherSaves = [],
  canSave = true,
  obstacles,
  cancelLabel,
  backLabel,
  onCancel,
  children,
}: FormPageProps) {
  const { blocker } = useLeaveQuestion(form.hasChanges)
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
      {form.refusal && <AlertBanner role="alert">{form.refusal}</AlertBanner>}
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
          [{ value: '', label: saveLabel }, ...otherSaves].map(({ value, label }) => (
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
