// The state of a form for a record: unsaved changes, errors and the request that saves it.
import { type FormEvent, useCallback, useEffect, useId, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { groupErrorsByField, readApiErrorDetails } from '@/core/http/api-error-details'
import { isFailedApiResponse } from '@/core/http/unwrap-response'
import { appI18n } from '@/core/texts/app-i18n'
import { useRecordDraft } from './record-draft'

type Errors<Values> = Partial<Record<keyof Values & string, string | undefined>>

/** Reports to a form that the record selected in a field was deleted. `undefined` withdraws the report. */
export type ReportDeletedOption = (field: string, option: DeletedOption | undefined) => void

interface DeletedOption {
  /** The id of the deleted record. */
  value: unknown
  isRequired: boolean
}

interface RecordFormOptions<Values, Result> {
  /** The stored record, or the initial values of a new one. */
  saved: Values
  /** Returns the error message of each invalid field. The form is only sent if there are none. */
  validate?: (values: Values) => Errors<Values>
  /**
   * Resolves once the updated record is in `saved`, and rejects with the error response. `changes` are the fields that
   * differ from the stored record. `submitValue` is the `value` of the pressed button, for forms with several save
   * buttons. `deletedFields` are unchanged fields with a deleted record. The service would reject them, so don't send
   * them.
   */
  save: (
    values: Values,
    changes: Partial<Values>,
    submitValue: string,
    deletedFields: readonly string[],
  ) => Promise<Result>
  /**
   * Closes the form or opens another page. Until then, the form shows the saved values and cannot be changed. Without
   * this function, the form stays open, and text that is typed during a save becomes an unsaved change.
   */
  onSaved?: (result: Result) => void
}

export type RecordFormState<Values extends object> = ReturnType<typeof useRecordForm<Values>>

export function useRecordForm<Values extends object, Result = unknown>({
  saved,
  validate = () => ({}),
  save,
  onSaved,
}: RecordFormOptions<Values, Result>) {
  const id = useId()
  const { values, changes, hasChanges, change, discardChanges } = useRecordDraft(saved)
  const [sentValues, setSentValues] = useState<Values>()
  const [hasTriedToSave, setHasTriedToSave] = useState(false)
  const [isSaving, setIsSaving] = useState(false)
  // A ref, because the user can press the button again before the next render.
  const isRequestPending = useRef(false)
  const [serviceErrors, setServiceErrors] = useState<Record<string, string>>({})
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
    }
  }, [])
  const [deletedOptions, setDeletedOptions] = useState<Record<string, DeletedOption>>({})
  const reportDeletedOption = useCallback<ReportDeletedOption>((field, option) => {
    setDeletedOptions(current => {
      if (!option && !current[field]) return current
      const { [field]: _, ...others } = current
      return option ? { ...others, [field]: option } : others
    })
  }, [])
  const getDeletedOption = (field: string) => {
    const option = deletedOptions[field]
    return option && Reflect.get(values, field) === option.value ? option : undefined
  }
  const deletedFields = Object.keys(deletedOptions).filter(getDeletedOption)
  const validationErrors = validate(values)
  const isComplete =
    Object.values(validationErrors).every(error => !error) &&
    !deletedFields.some(field => getDeletedOption(field)?.isRequired)

  const submit = async (event?: FormEvent) => {
    event?.preventDefault()
    // React would also pass the event of a form in a dialog on to the form of the page around it.
    event?.stopPropagation()
    if (isRequestPending.current) return
    setHasTriedToSave(true)
    if (!isComplete) {
      focusFirstError(id)
      return
    }
    isRequestPending.current = true
    setIsSaving(true)
    setServiceErrors({})
    try {
      const unchanged = deletedFields.filter(field => !(field in changes))
      const result = await save(values, changes, readSubmitValue(event), unchanged)
      if (onSaved) setSentValues(values)
      discardChanges(changes)
      setHasTriedToSave(false)
      // If the user has left the form in the meantime, `onSaved` must not open another page.
      if (isMounted.current) onSaved?.(result)
    } catch (failure) {
      const { '': general = '', ...byField } = getErrorMessages(failure)
      // Renders synchronously, so that a field with an error can take the focus. The save button must work as soon as
      // the user sees the error, also for Enter in a field.
      flushSync(() => {
        setServiceErrors(byField)
        setIsSaving(false)
      })
      const messages = Object.values(byField)
      // Not every user sees every field, and the service has fields that the form lacks.
      if (!messages.some(message => isVisibleIn(id, message)))
        flushSync(() => setServiceErrors({ '': [general, ...messages].filter(Boolean).join(' ') }))
      focusFirstError(id)
    } finally {
      isRequestPending.current = false
      setIsSaving(false)
    }
  }

  const latestSaved = useRef(saved)
  useEffect(() => {
    latestSaved.current = saved
  })
  const closesAfterSave = onSaved !== undefined
  // The function is memoized, so that a change renders only the changed field.
  const changeFields = useCallback(
    (next: Partial<Values>) => {
      // The form closes after this save, so text that is typed now would be lost.
      if (isRequestPending.current && closesAfterSave) return
      setSentValues(undefined)
      // During a save, the old text is a change to the record that is being stored.
      change(next, isRequestPending.current ? undefined : latestSaved.current)
      const changedFields = Object.keys(next)
      setServiceErrors(all =>
        Object.fromEntries(Object.entries(all).filter(([field]) => !changedFields.includes(field))),
      )
    },
    [change, closesAfterSave],
  )

  return {
    /** For the `form` element, and for a submit button outside of it. */
    id,
    submit,
    values: sentValues ?? values,
    changes,
    hasChanges,
    isSaving,
    isComplete,
    /** Whether the user has tried to save the form while it has errors. */
    isBlocked: hasTriedToSave && !isComplete,
    /** Error message from the service that belongs to none of the visible fields. */
    generalError: serviceErrors[''],
    change: changeFields,
    /** Discards all changes and errors. */
    discardChanges: () => {
      discardChanges()
      setSentValues(undefined)
      setServiceErrors({})
      setHasTriedToSave(false)
    },
    /**
     * Returns the error of a field: that of `validate` after the first attempt to save, or else that of the service.
     */
    getError: (field: keyof Values & string): string | undefined =>
      (hasTriedToSave ? validationErrors[field] : undefined) ??
      serviceErrors[field] ??
      (getDeletedOption(field)?.isRequired ? appI18n.t('form.deletedRequiredChoice') : undefined),
    reportDeletedOption,
  }
}

/** Returns the value of the button that submitted the form. Enter in a field counts as the first submit button. */
function readSubmitValue(event: FormEvent | undefined): string {
  const submission = event?.nativeEvent
  const submitter = submission instanceof SubmitEvent ? submission.submitter : null
  return submitter instanceof HTMLButtonElement ? submitter.value : ''
}

/**
 * Returns the error messages by field. If the service is unavailable, the form says so, as users may miss the toast.
 */
function getErrorMessages(failure: unknown): Record<string, string> {
  const { status, messages } = readApiErrorDetails(failure)
  const isOutage = isFailedApiResponse(failure) && messages.length === 0 && (status < 400 || status >= 500)
  return isOutage ? { '': appI18n.t('common.genericError') } : groupErrorsByField({ status, messages })
}

/** Returns whether the user can see the message. Fields in collapsed sections are mounted but hidden. */
function isVisibleIn(formId: string, message: string): boolean {
  const elements = document.getElementById(formId)?.querySelectorAll(':not([hidden], [hidden] *)') ?? []
  return Array.from(elements).some(({ textContent }) => textContent === message)
}

/** Focuses the first invalid field after the errors have been rendered. */
function focusFirstError(formId: string): void {
  requestAnimationFrame(() => {
    const form = document.getElementById(formId)
    form?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  })
}
