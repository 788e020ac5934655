/*
 * Loads the phone numbers of one PBX and offers them in a searchable combobox. The parent owns the
 * value, which is the raw `number` of an entry, while names and formatting serve only display and
 * search. Selecting a row passes its raw number to `onChange`, and clearing passes an empty
 * string.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { allPhoneNumbersQuery } from '@/core/records/phone-numbers'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { FormField } from '@/ui/fields/form-field'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Combobox } from '@/ui/select/combobox'

interface FaxNumberFieldProps {
  /** The field is disabled until a PBX is selected. */
  pbxId: number | undefined
  value: string
  onChange: (number: string) => void
  error: string | undefined
}

/** Selects the number from which the user's faxes are sent. */
export function FaxNumberField({ pbxId, value, onChange, error }: FaxNumberFieldProps) {
  const { t } = useTranslation()
  // The 0 only fills the query while no PBX is selected, and `enabled` keeps it from being fetched
  // then.
  const numbers = useQuery({ ...allPhoneNumbersQuery(pbxId ?? 0), enabled: pbxId !== undefined })
  // Stays undefined while the list loads or if it lacks the saved number. The field then shows the
  // formatted value without a name.
  const selectedNumber = numbers.data?.find(({ number }) => number === value)
  // Used both as the loading state and as the loaded content, so the current value stays visible
  // while the numbers load.
  const combobox = (
    <Combobox
      disabled={pbxId === undefined}
      placeholder={t(
        pbxId === undefined
          ? 'users.pbxUserForm.faxNumberSelectPbxFirst'
          : 'users.pbxUserForm.faxNumberSearchPlaceholder',
      )}
      selectedText={selectedNumber ? formatLabel(selectedNumber) : formatPhoneNumber(value)}
      findRows={search =>
        (numbers.data ?? [])
          .filter(entry => entry.number && someTextMatchesSearch(search, formatLabel(entry), entry.number))
          .map(entry => ({
            key: entry.number,
            content: formatLabel(entry),
            isSelected: entry.number === value,
          }))
      }
      emptyMessage={t(
        numbers.data ? 'users.pbxUserForm.faxNumbersEmpty' : 'users.pbxUserForm.faxNumbersLoading',
      )}
      onSelect={onChange}
      onClear={() => onChange('')}
    />
  )
  return (
    <FormField label={t('users.pbxUserForm.sendingFaxNumberLabel')} error={error}>
      <QueryContent query={numbers} layout="alert" loading={combobox}>
        {() => combobox}
      </QueryContent>
    </FormField>
  )
}

/**
 * Also serves as search text. The raw number is searched separately, so digits typed without
 * formatting match too.
 */
function formatLabel({ name, number }: PhoneNumber): string {
  return name ? `${name} (${formatPhoneNumber(number)})` : formatPhoneNumber(number)
}
