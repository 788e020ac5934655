/*
 * Lets the service search the PBXs and shows the results in a combobox, without those the caller
 * excludes. The selected record is held by the parent, which receives both id and name and so
 * needs no lookup to display it.
 */
import { useTranslation } from 'react-i18next'
import { useServerSideRecordSearch } from '@/core/cache/record-search'
import { paginatedUserPbxListQuery } from '@/core/records/user-pbxes'
import { FormField } from '@/ui/fields/form-field'
import { RemoteSearchCombobox } from '@/ui/select/remote-search-combobox'

/**
 * The limit applies before the excluded PBXs are filtered out: if 3 of 1000 results are excluded,
 * 997 remain.
 */
const MAX_PBXES = 1000

/**
 * The name may be empty. The option for id 12 is then labelled "PBX 12".
 */
export interface PbxFieldValue {
  id: number
  name: string
}

interface PbxFieldProps {
  value: PbxFieldValue | undefined
  /** The ids of PBXs that can't be selected. */
  excludedIds: readonly number[]
  onChange: (pbx: PbxFieldValue) => void
  error: string | undefined
}

/** Selects one of the administrator's own PBXs, with a search by name. */
export function PbxField({ value, excludedIds, onChange, error }: PbxFieldProps) {
  const { t } = useTranslation()
  // An empty search is left out of the query instead of being sent as an empty parameter.
  const records = useServerSideRecordSearch<PbxFieldValue>({
    createQuery: search => paginatedUserPbxListQuery({ limit: MAX_PBXES, ...(search && { search }) }),
  })
  // `found` stays undefined while there are no results yet, which differs from an empty list after
  // filtering.
  return (
    <FormField data-wide label={t('users.pbxUserForm.pbxLabel')} required error={error}>
      <RemoteSearchCombobox
        placeholder={t('users.pbxUserForm.pbxSearchPlaceholder')}
        records={{ ...records, found: records.found?.filter(({ id }) => !excludedIds.includes(id)) }}
        getOption={({ id, name }) => ({ key: String(id), label: name || `PBX ${id}` })}
        selected={value}
        onSelect={onChange}
        texts={{
          searching: t('users.pbxUserForm.pbxSearching'),
          failed: t('common.genericError'),
          noMatches: t('users.pbxUserForm.pbxNoMatches'),
        }}
      />
    </FormField>
  )
}
