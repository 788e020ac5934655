import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { useServerSideRecordSearch } from '@/core/cache/record-search'
import { paginatedLocationsQuery } from '@/core/records/locations'
import { allPhoneNumbersQuery } from '@/core/records/phone-numbers'
import type { LineMassEdit } from '@/core/service/extension-records'
import type { Extension } from '@/core/service/extensions'
import { FormField } from '@/ui/fields/form-field'
import { type RowSelectionStore, useSelectedRows } from '@/ui/list/row-selection'
import { Dropdown } from '@/ui/select/dropdown'
import { RemoteSearchCombobox } from '@/ui/select/remote-search-combobox'
import { getCallerIdOptions } from '../forms/line/caller-id'
import styles from './mass-edit-fields.module.css'

const MAX_LOCATIONS = 100
const PRESENCE_GROUPS = [0, 1, 2, 3, 4, 5, 6] as const
const CODECS = [
  { value: 'OPUS', label: 'extensions.codecOptions.opus' },
  { value: 'PCMU', label: 'extensions.codecOptions.pcmu' },
  { value: 'G722', label: 'extensions.codecOptions.g722' },
  { value: 'G729', label: 'extensions.codecOptions.g729' },
] as const

/** The selected values. `null` leaves the lines unchanged. */
interface MassEditValues {
  /** An empty string means no caller ID. */
  callerId: string | null
  presence: number | null
  codec: string | null
  location: { id: number; name: string } | null
}

export const NO_LINE_CHANGES: MassEditValues = { callerId: null, presence: null, codec: null, location: null }

export function toLineMassEdit({ callerId, presence, codec, location }: MassEditValues): LineMassEdit {
  return {
    ...(callerId !== null && { outbound_external_callerid: callerId.trim() || null }),
    ...(presence !== null && { use_local_presence: presence }),
    ...(codec !== null && { preferred_codec: codec }),
    // Which of these fields the service reads depends on its version.
    ...(location && { location_id: location.id, pbx_location_id: location.id }),
  }
}

interface MassEditFieldsProps {
  pbxId: number
  selection: RowSelectionStore<Extension>
  selectedValues: MassEditValues
  onChange: (selectedValues: MassEditValues) => void
  disabled: boolean
}

/** The content of the form. Each field can leave the lines unchanged. */
export function LineMassEditFormFields({
  pbxId,
  selection,
  selectedValues,
  onChange,
  disabled,
}: MassEditFieldsProps) {
  const { t } = useTranslation()
  const count = useSelectedRows(selection).length
  const numbers = useQuery(allPhoneNumbersQuery(pbxId))
  const locations = useServerSideRecordSearch({
    createQuery: search => paginatedLocationsQuery(pbxId, { search, limit: MAX_LOCATIONS, ordering: 'name' }),
  })
  const noChange = { value: null, content: t('extensions.common.noChange') }
  const findLocation = (search: string) => {
    // Typing starts the search for another location.
    if (search && selectedValues.location) onChange({ ...selectedValues, location: null })
    locations.find(search)
  }
  return (
    <div className={styles.fields}>
      <p>{t('extensions.massEdit.description', { count, suffix: count === 1 ? '' : 's' })}</p>
      <FormField
        label={t('extensions.massEdit.outboundCallerId')}
        disabled={disabled || numbers.data === undefined}
        error={numbers.isError ? t('common.genericError') : undefined}
      >
        <Dropdown<string | null>
          items={[
            noChange,
            { value: '', content: t('extensions.common.none') },
            ...getCallerIdOptions(numbers.data ?? [], t('extensions.columns.number')),
          ]}
          selectedValue={selectedValues.callerId}
          onSelect={callerId => onChange({ ...selectedValues, callerId })}
        />
      </FormField>
      <FormField label={t('extensions.massEdit.localPresence')} disabled={disabled}>
        <Dropdown<number | null>
          items={[
            noChange,
            ...PRESENCE_GROUPS.map(value => ({ value, content: t(`extensions.localPresence.${value}`) })),
          ]}
          selectedValue={selectedValues.presence}
          onSelect={presence => onChange({ ...selectedValues, presence })}
        />
      </FormField>
      <FormField label={t('extensions.massEdit.preferredCodec')} disabled={disabled}>
        <Dropdown<string | null>
          items={[noChange, ...CODECS.map(({ value, label }) => ({ value, content: t(label) }))]}
          selectedValue={selectedValues.codec}
          onSelect={codec => onChange({ ...selectedValues, codec })}
        />
      </FormField>
      <FormField label={t('extensions.massEdit.location')} disabled={disabled}>
        <RemoteSearchCombobox
          records={{ ...locations, find: findLocation }}
          getOption={({ id, name }) => ({ key: String(id), label: name })}
          selected={selectedValues.location ?? undefined}
          onSelect={location => onChange({ ...selectedValues, location })}
          placeholder={t('extensions.massEdit.locationPlaceholder')}
          inputProps={{ 'aria-label': t('extensions.massEdit.locationSearchLabel') }}
          texts={{
            searching: t('extensions.massEdit.loadingLocations'),
            failed: t('common.genericError'),
            noMatches: t('extensions.massEdit.noLocationsFound'),
          }}
        />
      </FormField>
    </div>
  )
}
