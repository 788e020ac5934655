/*
 * Lets the user choose the extension that receives the calls, from a searchable list if there are
 * options and as typed text if there are none. Either way the form holds the result as
 * `extension_uuid`, with null for no extension. The stored extension is added to the options when
 * the list lacks it, so that it can still be shown and kept.
 */
import { useTranslation } from 'react-i18next'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { FormField } from '@/ui/fields/form-field'
import { VantriInput } from '@/ui/fields/vantri-input'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Combobox } from '@/ui/select/combobox'
import type { DestinationExtension } from '../number-queries'
import type { FieldOptionsQueryResult, PhoneNumberFieldsProps } from './number-fields'

interface ExtensionFieldProps extends PhoneNumberFieldsProps {
  /** The stored extension. It can be kept even if it is not among the destinations. */
  current: PhoneNumberRecord['extension']
  destinations: FieldOptionsQueryResult<DestinationExtension>
}

/** The field for the extension that receives the calls. */
export function DestinationExtensionField({ form, current, destinations }: ExtensionFieldProps) {
  const { t } = useTranslation()
  const { extension_uuid: selectedUuid } = form.values
  const listedOptions = destinations.data ?? []
  // False or null if the number has no extension, so nothing is added then.
  const isMissing = current && !listedOptions.some(({ uuid }) => uuid === current.uuid)
  // The number goes into `name`, with the UUID as a fallback, and `number` stays empty so that the
  // option shows a single text.
  const currentOption = {
    uuid: current?.uuid ?? '',
    name: current?.number || current?.uuid || '',
    number: '',
  }
  // A stored extension is enough to get the searchable list, even with no destinations. The text
  // field appears only if both are absent.
  const options = isMissing ? [currentOption, ...listedOptions] : listedOptions
  // Undefined if nothing is selected or the UUID matches no option. The box then shows no selected
  // text.
  const selectedOption = options.find(({ uuid }) => uuid === selectedUuid)
  const error = form.getError('extension_uuid')
  return (
    <FormField
      data-wide
      label={t('phoneNumbers.edit.extensionLabel')}
      help={options.length > 0 && t('phoneNumbers.edit.extensionHelp')}
      error={error}
    >
      <QueryContent query={destinations} layout="alert">
        {() =>
          options.length > 0 ? (
            <Combobox
              placeholder={t('phoneNumbers.edit.extensionSearchPlaceholder')}
              selectedText={selectedOption ? formatDestination(selectedOption) : ''}
              noneRow={{ key: '', content: t('phoneNumbers.edit.noExtension'), isSelected: !selectedUuid }}
              findRows={search =>
                options
                  .filter(({ name, number }) => someTextMatchesSearch(search, `${name} ${number}`))
                  .map(option => ({
                    key: option.uuid,
                    content: formatDestination(option),
                    isSelected: option.uuid === selectedUuid,
                  }))
              }
              emptyMessage={search => (search ? t('phoneNumbers.edit.noExtensionMatches') : '')}
              onSelect={uuid => form.change({ extension_uuid: uuid || null })}
            />
          ) : (
            <VantriInput
              placeholder={t('phoneNumbers.edit.extensionPlaceholder')}
              autoComplete="off"
              spellCheck={false}
              value={selectedUuid ?? ''}
              onChange={event => form.change({ extension_uuid: event.currentTarget.value || null })}
            />
          )
        }
      </QueryContent>
    </FormField>
  )
}

function formatDestination({ name, number }: DestinationExtension): string {
  // "Sales" with number "101" gives "Sales - 101". If the name is also "101", or there is no
  // number, only the name is shown.
  return number && number !== name ? `${name} - ${number}` : name
}
