import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { phoneNumbersOfPbxQuery } from '@/core/records/phone-numbers'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { FormField } from '@/ui/form/form-field'
import { matchesSearch } from '@/ui/menu/row'
import { Combobox } from '@/ui/select/combobox'

interface FaxNumberFieldProps {
  /** Without one there is nothing to choose from. */
  pbxId: number | undefined
  value: string
  onChange: (number: string) => void
  error: string | undefined
}

/** The number that somebody's faxes are sent from. */
export function FaxNumberField({ pbxId, value, onChange, error }: FaxNumberFieldProps) {
  const { t } = useTranslation()
  const numbers = useQuery({ ...phoneNumbersOfPbxQuery(pbxId ?? 0), enabled: pbxId !== undefined })
  const chosen = numbers.data?.find(({ number }) => number === value)
  const whyNone = () => {
    if (numbers.data) return t('users.pbxUserForm.faxNumbersEmpty')
    return numbers.error ? t('common.genericError') : t('users.pbxUserForm.faxNumbersLoading')
  }
  return (
    <FormField label={t('users.pbxUserForm.sendingFaxNumberLabel')} error={error}>
      <Combobox
        disabled={pbxId === undefined}
        placeholder={t(
          pbxId === undefined
            ? 'users.pbxUserForm.faxNumberSelectPbxFirst'
            : 'users.pbxUserForm.faxNumberSearchPlaceholder',
        )}
        chosenText={chosen ? describe(chosen) : formatPhoneNumber(value)}
        findRows={search =>
          (numbers.data ?? [])
            .filter(entry => entry.number && matchesSearch(search, describe(entry), entry.number))
            .map(entry => ({
              key: entry.number,
              content: describe(entry),
              isSelected: entry.number === value,
            }))
        }
        emptyMessage={whyNone()}
        onChoose={onChange}
        onClear={() => onChange('')}
      />
    </FormField>
  )
}

function describe({ name, number }: PhoneNumber): string {
  return name ? `${name} (${formatPhoneNumber(number)})` : formatPhoneNumber(number)
}
