// A form over a record: what somebody has changed, what is wrong with it, and the way to the service and back.
import { type FormEvent, useCallback, useEffect, useId, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { groupByField, readRejection } from '@/core/http/rejection'
import { isApiFailure } from '@/core/http/unwrap-response'
import { appI18n } from '@/core/texts/app-i18n'
import { useDraft } from './draft'

type Errors<Values> = Partial<Record<keyof Values & string, string | undefined>>

/** Tells a form that the record which a field refers to no longer exists, or that it does. */
export type ReportDeletedChoice = (field: string, choice: DeletedChoice | undefined) => void

interface DeletedChoice {
  /** The id of the record. */
  value: unknown
  isRequired: boolean
}

interface RecordFormOptions<Values, Answer> {
  /** The record as it is stored; for a new one, what its fields start with. */
  saved: Values
  /** What has to be mended before anything is sent, in words, by field. */
  check?: (values: Values) => Errors<Values>
  /**
   * Resolves once the stored record is known anew, and rejects with the service's answer. The changes are what differs
   * from the stored record; the way is the `value` of the button that was pressed, where a form can be saved in several.
   * The service would reject the unchanged fields that refer to deleted records: they must not be sent.
   */
  save: (
    values: Values,
    changes: Partial<Values>,
    way: string,
    deletedFields: readonly string[],
  ) => Promise<Answer>
  /**
   * Leads away from the form, which shows what was saved as long as it can still be seen. Without it the form stays, and
   * what is typed during a save waits for the next one.
   */
  onSaved?: (answer: Answer) => void
}

export type RecordForm<Values extends object> = ReturnType<typeof useRecordForm<Values>>

export function useRecordForm<Values extends object, Answer = unknown>({
  saved,
  check = () => ({}),
  save,
  onSaved,
}: RecordFormOptions<Values, Answer>) {
  const id = useId()
  const { values, changes, hasChanges, change, forget } = useDraft(saved)
  const [sent, setSent] = useState<Values>()
  const [wasTried, setWasTried] = useState(false)
  const [isSaving, setIsSaving] = useState(false)
  // A second press comes before the next drawing.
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
  const reportDeletedChoice = useCallback<ReportDeletedChoice>((field, choice) => {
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
  const own = check(values)
  const isComplete =
    Object.values(own).every(error => !error) &&
    !deletedFields.some(field => findDeletedChoice(field)?.isRequired)

  const submit = async (event?: FormEvent) => {
    event?.preventDefault()
    // What is sent from a dialog's form is not sent by the page's around it.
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
      forget(changes)
      setWasTried(false)
      // Whoever has left meanwhile is not led away from where they are now.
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

  // The same one for good: a field that is not concerned need not be drawn.
  const leavesAfterSave = onSaved !== undefined
  const changeFields = useCallback(
    (next: Partial<Values>) => {
      // What is typed now would be lost with the form, or take the saved record for a new one.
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
    /** Somebody has tried to save what is not complete. */
    isBlocked: wasTried && !isComplete,
    /** What the service has said, where it belongs under none of the fields. */
    refusal: refused[''],
    change: changeFields,
    /** Starts it anew. */
    forget: () => {
      forget()
      setSent(undefined)
      setRefused({})
      setWasTried(false)
    },
    /** What stands under a field: the form's own words from the first try on, else those of the service. */
    findError: (field: keyof Values & string): string | undefined =>
      (wasTried ? own[field] : undefined) ??
      refused[field] ??
      (findDeletedChoice(field)?.isRequired ? appI18n.t('form.deletedRequiredChoice') : undefined),
    reportDeletedChoice,
  }
}

/** Enter in a field presses the first button that saves. */
function readWay(event: FormEvent | undefined): string {
  const submission = event?.nativeEvent
  const pressed = submission instanceof SubmitEvent ? submission.submitter : null
  return pressed instanceof HTMLButtonElement ? pressed.value : ''
}

/** Returns the messages by field. After an outage the form explains it: a toast may have gone unnoticed. */
function describeFailure(failure: unknown): Record<string, string> {
  const { status, messages } = readRejection(failure)
  const isOutage = isApiFailure(failure) && messages.length === 0 && (status < 400 || status >= 500)
  return isOutage ? { '': appI18n.t('common.genericError') } : groupByField({ status, messages })
}

/** A folded section keeps its fields, but hides them. */
function isVisibleIn(formId: string, message: string): boolean {
  const elements = document.getElementById(formId)?.querySelectorAll(':not([hidden], [hidden] *)') ?? []
  return Array.from(elements).some(({ textContent }) => textContent === message)
}

/** Once the errors are drawn. */
function focusFirstFault(formId: string): void {
  requestAnimationFrame(() => {
    const form = document.getElementById(formId)
    form?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  })
}
