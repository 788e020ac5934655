// The behavior that the forms of all extensions share: required fields, and saving. A new extension is first created
// and then updated.
import { useMutation } from '@tanstack/react-query'
import type { FormEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { extensionQuery } from '@/core/records/extensions'
import type { ExtensionDetails } from '@/core/service/extensions'
import { useRecordForm } from '@/ui/fields/record-form'
import { getExtensionListPath } from '../extension-kinds'
import { isReservedNumber } from './extension-numbers'
import type { ExtensionFormDefinition } from './form-definitions'
import { useCreateExtensionOnce } from './use-create-extension-once'
import { isUkApiEnvironment } from './use-proposed-number'

interface FieldError<Values> {
  field: keyof Values & string
  /** Shown below the field. */
  text: string
  /** Shown in a toast when the user tries to save. Defaults to `text`. */
  notice?: string
}

/** The errors that a validation found, with `false` or `undefined` for passed checks. A toast shows the first error. */
export type ExtensionFieldCheckResults<Values> = (FieldError<Values> | false | undefined)[]

interface ExtensionFormOptions<Details extends ExtensionDetails, Values> {
  pbxId: number
  kind: ExtensionFormDefinition
  /** The stored extension, or `undefined` for a new one. */
  extension: Details | undefined
  /** Returns the values of the fields before the user changes them. */
  toFormValues: (extension: Details | undefined) => Values
  /** The text of the toast if the name or the number is missing. */
  requiredNotice?: string
  /** Checks required fields besides name and number. Its errors come before that of a reserved number. */
  checkRequired?: (values: Values) => ExtensionFieldCheckResults<Values>
  check?: (values: Values) => ExtensionFieldCheckResults<Values>
  create: (values: Values) => Promise<{ id: number }>
  /** Saves the values, also those of a record that was just created. Resolves to the stored fields. */
  update: (id: number, values: Values, context: UpdateContext<Details, Values>) => Promise<object>
  /** What happens after saving with another button, by its value. The main button returns to the list. */
  otherButtons?: Record<string, { onSaved: () => void; errorTitle?: string }>
}

interface UpdateContext<Details, Values> {
  /** The record as it is stored now, or `undefined` for a new one. */
  current: Details | undefined
  /** The values of `current`, before the user changed them. */
  storedValues: Values | undefined
  isJustCreated: boolean
  /** Names of fields that refer to deleted records. They must not be sent. */
  deletedFields: readonly string[]
}

interface SaveRequest<Values> {
  values: Values
  changes: Partial<Values>
  saveButton: string
  deletedFields: readonly string[]
}

export function useExtensionForm<
  Details extends ExtensionDetails,
  Values extends { name: string; number: string },
>({
  pbxId,
  kind,
  extension,
  toFormValues,
  requiredNotice,
  checkRequired = () => [],
  check = () => [],
  create,
  update,
  otherButtons = {},
}: ExtensionFormOptions<Details, Values>) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const leave = () => navigate(getExtensionListPath(kind.view))
  const createOnce = useCreateExtensionOnce(pbxId, kind, create)

  const findErrors = (values: Values) => {
    const notice = requiredNotice ?? t('extensions.edit.nameNumberRequired')
    const number = values.number.trim()
    const isReserved =
      number !== extension?.number && isReservedNumber(number, { isInUk: isUkApiEnvironment() })
    const errors: ExtensionFieldCheckResults<Values> = [
      !values.name.trim() && { field: 'name', text: t('extensions.edit.nameRequired'), notice },
      !number && { field: 'number', text: t('extensions.edit.numberRequired'), notice },
      ...checkRequired(values),
      isReserved && { field: 'number', text: t('extensions.edit.reservedNumber', { number }) },
      ...check(values),
    ]
    return errors.filter(error => !!error)
  }

  const { mutateAsync, isSuccess } = useMutation({
    mutationFn: async ({ values, changes, saveButton, deletedFields }: SaveRequest<Values>) => {
      const { id, isJustCreated } = extension
        ? { id: extension.id, isJustCreated: false }
        : await createOnce(values)
      // Some requests contain all fields, and a colleague may have changed some since the record was loaded.
      const current = extension && (await fetchCurrentExtension(pbxId, extension))
      const storedValues = current && toFormValues(current)
      const allValues = storedValues ? { ...storedValues, ...changes } : values
      const context = { current, storedValues, isJustCreated, deletedFields }
      const savedFields = await update(id, allValues, context)
      await updateCachedRecord(extensionQuery(pbxId, id).queryKey, savedFields)
      return saveButton
    },
    onSuccess: () =>
      showSuccessToast({ message: t(`extensions.edit.${kind.texts}.${extension ? 'updated' : 'created'}`) }),
    onError: (failure, { saveButton }) =>
      showApiErrorToast(failure, {
        title:
          otherButtons[saveButton]?.errorTitle ??
          t(extension ? 'extensions.edit.updateFailed' : 'extensions.edit.createFailed'),
        ...(kind.texts !== 'line' && { defaultDescription: t(`extensions.edit.${kind.texts}.saveFailed`) }),
      }),
  })

  const form = useRecordForm<Values, string>({
    saved: toFormValues(extension),
    validate: values => {
      const errors: Partial<Record<keyof Values & string, string>> = {}
      for (const { field, text } of findErrors(values)) errors[field] ??= text
      return errors
    },
    save: (values, changes, saveButton, deletedFields) =>
      mutateAsync({ values, changes, saveButton, deletedFields }),
    onSaved: saveButton => (otherButtons[saveButton]?.onSaved ?? leave)(),
  })
  return {
    ...form,
    /** Leaves the form and opens the list of extensions. */
    leave,
    submit: async (event?: FormEvent) => {
      event?.preventDefault()
      // Until the next page opens, a second click would replace the new extension by one with the initial values.
      if (!extension && isSuccess) return
      const [error] = findErrors(form.values)
      if (error && !form.isSaving) {
        const description = error.notice ?? error.text
        showErrorToast({ message: t('extensions.edit.validationError'), description })
      }
      await form.submit(event)
    },
  }
}

async function fetchCurrentExtension<Details extends ExtensionDetails>(
  pbxId: number,
  loaded: Details,
): Promise<Details> {
  const isOfSameType = (extension: ExtensionDetails): extension is Details => extension.type === loaded.type
  const current = await queryClient.fetchQuery({
    ...extensionQuery(pbxId, loaded.id),
    staleTime: 0,
    retry: false,
  })
  return isOfSameType(current) ? current : loaded
}
