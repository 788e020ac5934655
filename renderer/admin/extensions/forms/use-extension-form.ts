// What the forms of all extensions have in common: what must be filled in, and the way to the service, in two steps
// for a new one.
import { useMutation } from '@tanstack/react-query'
import type { FormEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { queryClient } from '@/core/cache/query-client'
import { keepSaved } from '@/core/cache/saved-record'
import { showRefusalToast } from '@/core/page/refusal-toast'
import { showErrorToast, showSuccessToast } from '@/core/page/toasts'
import { extensionQuery } from '@/core/records/extensions'
import type { ExtensionDetails } from '@/core/service/extensions'
import { useRecordForm } from '@/ui/form/record-form'
import { getListPath } from '../extension-kinds'
import { isReservedNumber } from './extension-numbers'
import type { FormKind } from './form-kinds'
import { useCreation } from './use-creation'
import { isUkService } from './use-proposed-number'

interface Fault<Values> {
  field: keyof Values & string
  /** Stands under the field. */
  text: string
  /** What is said when somebody tries to save; the same unless given. */
  notice?: string
}

/** In the order in which they are said. What is fine stands for nothing. */
export type Faults<Values> = (Fault<Values> | false | undefined)[]

interface ExtensionFormOptions<Known extends ExtensionDetails, Values> {
  pbxId: number
  kind: FormKind
  /** None for a new one. */
  extension: Known | undefined
  /** What the fields hold until somebody changes them. */
  read: (extension: Known | undefined) => Values
  /** What is said of a missing name or number. */
  requiredNotice?: string
  /** What else is required is told before the number is looked at, everything else after it. */
  checkRequired?: (values: Values) => Faults<Values>
  check?: (values: Values) => Faults<Values>
  create: (values: Values) => Promise<{ id: number }>
  /** The whole of it, also of a record that has just been created. Answers with the record as it is then. */
  update: (id: number, values: Values, about: UpdateContext<Known, Values>) => Promise<object>
  /** What follows, by the value of the button that has saved; the first one leads to the list. */
  otherWays?: Record<string, { act: () => void; failure?: string }>
}

interface UpdateContext<Known, Values> {
  /** As it is stored right now; none for a new one. */
  current: Known | undefined
  /** What differs from the stored record, or from what a new one starts with. */
  changes: Partial<Values>
  isJustCreated: boolean
  /** Refer to records that no longer exist, and must not be sent. */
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
  const leave = () => navigate(getListPath(kind.view))
  const createOnce = useCreation(pbxId, kind, create)

  const findFaults = (values: Values) => {
    const notice = requiredNotice ?? t('extensions.edit.nameNumberRequired')
    const number = values.number.trim()
    const isReserved = number !== extension?.number && isReservedNumber(number, { isInUk: isUkService() })
    const faults: Faults<Values> = [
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
      // Others may have changed the rest since it came onto the screen, and all of it is sent.
      const current = extension && (await readAnew(pbxId, extension))
      const all = current ? { ...read(current), ...changes } : values
      const stored = await update(id, all, { current, changes, isJustCreated, deletedFields })
      await keepSaved(extensionQuery(pbxId, id).queryKey, stored)
      return way
    },
    onSuccess: () =>
      showSuccessToast({ message: t(`extensions.edit.${kind.texts}.${extension ? 'updated' : 'created'}`) }),
    onError: (failure, { way }) =>
      showRefusalToast(failure, {
        title:
          otherWays[way]?.failure ??
          t(extension ? 'extensions.edit.updateFailed' : 'extensions.edit.createFailed'),
        ...(kind.texts !== 'line' && { otherwise: t(`extensions.edit.${kind.texts}.saveFailed`) }),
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
    /** To the list. */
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
