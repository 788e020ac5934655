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
import type { ExtensionFormKind } from './form-kinds'
import { useCreateExtensionOnce } from './use-create-extension-once'
import { isUkApiEnvironment } from './use-proposed-number'

interface Fault<Values> {
  field: keyof Values & string
  /** Shown below the field. */
  text: string
  /** Shown in a toast when the user tries to save. Defaults to `text`. */
  notice?: string
}

/** The result of a validation. Only the first fault is shown in a toast. */
export type FormValidationErrors<Values> = (Fault<Values> | false | undefined)[]

interface ExtensionFormOptions<Known extends ExtensionDetails, Values> {
  pbxId: number
  kind: ExtensionFormKind
  /** The stored extension, or `undefined` for a new one. */
  extension: Known | undefined
  /** Returns the values of the fields before the user changes them. */
  read: (extension: Known | undefined) => Values
  /** The text of the toast if the name or the number is missing. */
  requiredNotice?: string
  /** Checks other required fields. Its faults come before that of a reserved number, and those of `check` after it. */
  checkRequired?: (values: Values) => FormValidationErrors<Values>
  check?: (values: Values) => FormValidationErrors<Values>
  create: (values: Values) => Promise<{ id: number }>
  /** Saves all values, also those of a record that was just created. Resolves to the stored fields. */
  update: (id: number, values: Values, about: UpdateContext<Known, Values>) => Promise<object>
  /** What happens after saving with another button, by its value. The main button returns to the list. */
  otherWays?: Record<string, { act: () => void; failure?: string }>
}

interface UpdateContext<Known, Values> {
  /** The record as it is stored now, or `undefined` for a new one. */
  current: Known | undefined
  /** The values that the user changed. */
  changes: Partial<Values>
  isJustCreated: boolean
  /** Names of fields that refer to deleted records. They must not be sent. */
  deletedFields: readonly string[]
}

interface Save<Values> {
  values: Values
  changes: Partial<Values>
  way: string
  deletedFields: readonly string[]
}

export function useExtensionForm<
  Known extends ExtensionDetails,
  Values extends { name: string; number: string },
>({
  pbxId,
  kind,
  extension,
  read,
  requiredNotice,
  checkRequired = () => [],
  check = () => [],
  create,
  update,
  otherWays = {},
}: ExtensionFormOptions<Known, Values>) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const leave = () => navigate(getExtensionListPath(kind.view))
  const createOnce = useCreateExtensionOnce(pbxId, kind, create)

  const findFaults = (values: Values) => {
    const notice = requiredNotice ?? t('extensions.edit.nameNumberRequired')
    const number = values.number.trim()
    const isReserved =
      number !== extension?.number && isReservedNumber(number, { isInUk: isUkApiEnvironment() })
    const faults: FormValidationErrors<Values> = [
      !values.name.trim() && { field: 'name', text: t('extensions.edit.nameRequired'), notice },
      !number && { field: 'number', text: t('extensions.edit.numberRequired'), notice },
      ...checkRequired(values),
      isReserved && { field: 'number', text: t('extensions.edit.reservedNumber', { number }) },
      ...check(values),
    ]
    return faults.filter(fault => !!fault)
  }

  const { mutateAsync } = useMutation({
    mutationFn: async ({ values, changes, way, deletedFields }: Save<Values>) => {
      const { id, isJustCreated } = extension
        ? { id: extension.id, isJustCreated: false }
        : await createOnce(values)
      // All fields are sent, and a colleague may have changed some since the record was loaded.
      const current = extension && (await readAnew(pbxId, extension))
      const all = current ? { ...read(current), ...changes } : values
      const stored = await update(id, all, { current, changes, isJustCreated, deletedFields })
      await updateCachedRecord(extensionQuery(pbxId, id).queryKey, stored)
      return way
    },
    onSuccess: () =>
      showSuccessToast({ message: t(`extensions.edit.${kind.texts}.${extension ? 'updated' : 'created'}`) }),
    onError: (failure, { way }) =>
      showApiErrorToast(failure, {
        title:
          otherWays[way]?.failure ??
          t(extension ? 'extensions.edit.updateFailed' : 'extensions.edit.createFailed'),
        ...(kind.texts !== 'line' && { defaultDescription: t(`extensions.edit.${kind.texts}.saveFailed`) }),
      }),
  })

  const form = useRecordForm<Values, string>({
    saved: read(extension),
    check: values => {
      const errors: Partial<Record<keyof Values & string, string>> = {}
      for (const { field, text } of findFaults(values)) errors[field] ??= text
      return errors
    },
    save: (values, changes, way, deletedFields) => mutateAsync({ values, changes, way, deletedFields }),
    onSaved: way => (otherWays[way]?.act ?? leave)(),
  })
  return {
    ...form,
    /** Opens the list. */
    leave,
    submit: (event?: FormEvent) => {
      const [fault] = findFaults(form.values)
      if (fault && !form.isSaving) {
        const description = fault.notice ?? fault.text
        showErrorToast({ message: t('extensions.edit.validationError'), description })
      }
      return form.submit(event)
    },
  }
}

async function readAnew<Known extends ExtensionDetails>(pbxId: number, known: Known): Promise<Known> {
  const isOfSameType = (extension: ExtensionDetails): extension is Known => extension.type === known.type
  const current = await queryClient.fetchQuery({
    ...extensionQuery(pbxId, known.id),
    staleTime: 0,
    retry: false,
  })
  return isOfSameType(current) ? current : known
}
