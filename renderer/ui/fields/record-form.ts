// The state of a form for a record: unsaved changes, errors and the request that saves it.
import { type FormEvent, useCallback, useEffect, useId, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { groupErrorsByField, readApiErrorDetails } from '@/core/http/api-error-details'
import { isApiFailure } from '@/core/http/unwrap-response'
import { appI18n } from '@/core/texts/app-i18n'
import { useUnsavedChanges } from './unsaved-changes'

type Errors<Values> = Partial<Record<keyof Values & string, string | undefined>>

/** Reports to a form that the record selected in a field was deleted. `undefined` withdraws the report. */
export type ReportDeletedOption = (field: string, choice: DeletedChoice | undefined) => void

interface DeletedChoice {
  /** The id of the record. */
  value: unknown
  isRequired: boolean
}

interface RecordFormOptions<Values, Answer> {
  /** The stored record, or the initial values of a new one. */
  saved: Values
  /** Returns the error message of each invalid field. The form is only sent if there are none. */
  validate?: (values: Values) => Errors<Values>
  /**
   * Resolves once the updated record is in `saved`, and rejects with the error response. `changes` are the fields that
   * differ from the stored record. `way` is the `value` of the pressed button, for forms with several save buttons.
   * `deletedFields` are unchanged fields with a deleted record. The service would reject them, so don't send them.
   */
  save: (
    values: Values,
    changes: Partial<Values>,
    way: string,
    deletedFields: readonly string[],
  ) => Promise<Answer>
  /**
   * Closes the form or opens another page. Until then, the form shows the saved values and cannot be changed. Without
   * this function, the form stays open, and text that is typed during a save becomes an unsaved change.
   */
  onSaved?: (answer: Answer) => void
}

export type RecordForm<Values extends object> = ReturnType<typeof useRecordForm<Values>>

export function useRecordForm<Values extends object, Answer = unknown>({
  saved,
  validate = () => ({}),
  save,
  onSaved,
}: RecordFormOptions<Values, Answer>) {
  const id = useId()
  const { values, changes, hasChanges, change, discardChanges } = useUnsavedChanges(saved)
  const [sent, setSent] = useState<Values>()
  const [wasTried, setWasTried] = useState(false)
  const [isSaving, setIsSaving] = useState(false)
  // A ref, because the user can press the button again before the next render.
  const isUnderWay = useRef(false)
  const [refused, setRefused] = useState<Record<string, string>>({})
  const isShown = useRef(false)
  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])
  const [deletedChoices, setDeletedChoices] = useState<Record<string, DeletedChoice>>({})
  const reportDeletedOption = useCallback<ReportDeletedOption>((field, choice) => {
    setDeletedChoices(current => {
      if (!choice && !current[field]) return current
      const { [field]: _, ...others } = current
      return choice ? { ...others, [field]: choice } : others
    })
  }, [])
  const findDeletedChoice = (field: string) => {
    const choice = deletedChoices[field]
    return choice && Reflect.get(values, field) === choice.value ? choice : undefined
  }
  const deletedFields = Object.keys(deletedChoices).filter(findDeletedChoice)
  const own = validate(values)
  const isComplete =
    Object.values(own).every(error => !error) &&
    !deletedFields.some(field => findDeletedChoice(field)?.isRequired)

  const submit = async (event?: FormEvent) => {
    event?.preventDefault()
    // React would also pass the event of a form in a dialog on to the form of the page around it.
    event?.stopPropagation()
    if (isUnderWay.current) return
    setWasTried(true)
    if (!isComplete) {
      focusFirstFault(id)
      return
    }
    isUnderWay.current = true
    setIsSaving(true)
    setRefused({})
    try {
      const unchanged = deletedFields.filter(field => !(field in changes))
      const answer = await save(values, changes, readWay(event), unchanged)
      if (onSaved) setSent(values)
      discardChanges(changes)
      setWasTried(false)
      // If the user has left the form in the meantime, `onSaved` must not open another page.
      if (isShown.current) onSaved?.(answer)
    } catch (failure) {
      const { '': general = '', ...byField } = describeFailure(failure)
      // Renders synchronously, so that a field with an error can take the focus.
      flushSync(() => setRefused(byField))
      const messages = Object.values(byField)
      // Not every user sees every field, and the service has fields that the form lacks.
      if (!messages.some(message => isVisibleIn(id, message)))
        flushSync(() => setRefused({ '': [general, ...messages].filter(Boolean).join(' ') }))
      focusFirstFault(id)
    } finally {
      isUnderWay.current = false
      setIsSaving(false)
    }
  }

  // The function is memoized, so that a change renders only the changed field.
  const leavesAfterSave = onSaved !== undefined
  const changeFields = useCallback(
    (next: Partial<Values>) => {
      // The form closes after this save, so text that is typed now would be lost.
      if (isUnderWay.current && leavesAfterSave) return
      setSent(undefined)
      change(next)
      const mended = Object.keys(next)
      setRefused(all => Object.fromEntries(Object.entries(all).filter(([field]) => !mended.includes(field))))
    },
    [change, leavesAfterSave],
  )

  return {
    /** For the `form` element, and for a submit button outside of it. */
    id,
    submit,
    values: sent ?? values,
    changes,
    hasChanges,
    isSaving,
    isComplete,
    /** Whether the user has tried to save the form while it has errors. */
    isBlocked: wasTried && !isComplete,
    /** Error message from the service that belongs to none of the visible fields. */
    generalError: refused[''],
    change: changeFields,
    /** Discards all changes and errors. */
    discardChanges: () => {
      discardChanges()
      setSent(undefined)
      setRefused({})
      setWasTried(false)
    },
    /** Returns the error of a field: that of `check` after the first attempt to save, or else that of the service. */
    getError: (field: keyof Values & string): string | undefined =>
      (wasTried ? own[field] : undefined) ??
      refused[field] ??
      (findDeletedChoice(field)?.isRequired ? appI18n.t('form.deletedRequiredChoice') : undefined),
    reportDeletedOption,
  }
}

/** Returns the value of the button that submitted the form. Enter in a field counts as the first submit button. */
function readWay(event: FormEvent | undefined): string {
  const submission = event?.nativeEvent
  const pressed = submission instanceof SubmitEvent ? submission.submitter : null
  return pressed instanceof HTMLButtonElement ? pressed.value : ''
}

/** Returns the error messages by field. If the service is unavailable, the form says so, as users may miss the toast. */
function describeFailure(failure: unknown): Record<string, string> {
  const { status, messages } = readApiErrorDetails(failure)
  const isOutage = isApiFailure(failure) && messages.length === 0 && (status < 400 || status >= 500)
  return isOutage ? { '': appI18n.t('common.genericError') } : groupErrorsByField({ status, messages })
}

/** Returns whether the user can see the message. Fields in collapsed sections are mounted but hidden. */
function isVisibleIn(formId: string, message: string): boolean {
  const elements = document.getElementById(formId)?.querySelectorAll(':not([hidden], [hidden] *)') ?? []
  return Array.from(elements).some(({ textContent }) => textContent === message)
}

/** Focuses the first invalid field after the errors have been rendered. */
function focusFirstFault(formId: string): void {
  requestAnimationFrame(() => {
    const form = document.getElementById(formId)
    form?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  })
}
