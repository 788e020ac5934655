/*
 * Offers the extensions that can take over a caller from the queue and binds the choice to a
 * nullable number in the form. One query supplies both the options and the label of the current
 * choice, but only the options are filtered. The rest of the props go to the select field
 * unchanged.
 */
import { useQuery } from '@tanstack/react-query'
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { allExtensionsQuery, useDeletedExtensionIds } from '@/core/records/extensions'
import { ExtensionType } from '@/core/service/extension-records'
import type { FormBinding } from '@/ui/fields/form-fields'
import { RecordSelectField } from '@/ui/fields/record-field'
import { toExtensionOption } from '../members-section'

const DESTINATIONS: string[] = [
  ExtensionType.Line,
  ExtensionType.RingGroup,
  ExtensionType.CallQueue,
  ExtensionType.SharedVoicemail,
  ExtensionType.Switchboard,
]

interface DestinationFieldProps<Name extends string> {
  form: FormBinding<Record<Name, number | null>>
  name: Name
  pbxId: number
  /** The queue itself, which is not offered as a destination. */
  queueId: number | undefined
  label: string
}

/** The field for an extension that gets the callers who leave the queue. */
export function QueueExitDestinationField<Name extends string>({
  pbxId,
  queueId,
  ...field
}: DestinationFieldProps<Name>) {
  const { t } = useTranslation()
  const extensions = useQuery(allExtensionsQuery(pbxId))
  const value = field.form.values[field.name]
  // An extension must differ from the queue, have a listed type and be active. While the query has
  // no data the result is undefined, not an empty list.
  const options = useMemo(
    () =>
      extensions.data
        ?.filter(({ id, type }) => id !== queueId && DESTINATIONS.includes(type))
        .map(toExtensionOption)
        .filter(({ isActive }) => isActive),
    [extensions.data, queueId],
  )
  // Searches the unfiltered data, so a destination that is inactive or of another type still gets
  // its proper label. If it isn't found, the bare id is shown.
  const current = extensions.data?.find(({ id }) => id === value)
  const isDeleted = useDeletedExtensionIds(pbxId, value === null ? [] : [value]).size > 0
  return (
    <RecordSelectField
      {...field}
      options={{ ...extensions, data: options }}
      noneLabel={t('extensions.common.none')}
      placeholder={t('extensions.edit.callQueue.destinationSearchPlaceholder')}
      emptyMessage={t('extensions.edit.callQueue.destinationNoMatches')}
      selectedLabel={
        isDeleted
          ? undefined
          : t('extensions.edit.callQueue.destinationCurrentUnlisted', {
              value: current ? toExtensionOption(current).label : value,
            })
      }
    />
  )
}
