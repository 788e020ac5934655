import { useTranslation } from 'react-i18next'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Combobox } from '@/ui/select/combobox'
import { type RecordOptionsQueryResult, useDeletedOptionError } from './deleted-option'
import { FormField } from './form-field'
import { createSingleFieldChange, type FormBinding } from './form-fields'

const NONE = 'none'

type Id = number | string

export interface RecordOption<Key extends Id> {
  id: Key
  label: string
  /** Additional text by which the user can find the option. */
  searchText?: string
  isDisabled?: boolean
}

interface RecordFieldProps<Name extends string, Key extends Id> {
  form: FormBinding<Record<Name, NoInfer<Key> | null>>
  name: Name
  label: string
  help?: string
  options: RecordOptionsQueryResult<RecordOption<Key>>
  /** Whether the selected record can be an existing one that is not in the options. */
  isListPartial?: boolean
  /** Label of the selected record if the options don't contain it or haven't loaded yet. */
  selectedLabel?: string | undefined
  /** Label of the option to select no record. Without this label, there is no such option. */
  noneLabel?: string
  placeholder?: string | undefined
  emptyMessage?: string | undefined
  required?: boolean
  disabled?: boolean
  onSelect?: (option: RecordOption<Key>) => void
}

/** A field to select a record of the PBX by its name. */
export function RecordSelectField<Name extends string, Key extends Id = number>({
  form,
  name,
  label,
  help,
  options,
  isListPartial = false,
  selectedLabel,
  noneLabel,
  placeholder = noneLabel ?? '',
  emptyMessage,
  required = false,
  disabled = false,
  onSelect,
}: RecordFieldProps<Name, Key>) {
  const { t } = useTranslation()
  const { data, error, refetch } = options
  const value = form.values[name]
  const deletedError = useDeletedOptionError({
    form,
    name,
    options,
    required,
    isListPartial: isListPartial || selectedLabel !== undefined,
  })
  const setValue = (id: Key | null) => form.change(createSingleFieldChange(name, id))
  const selectedText =
    data?.find(({ id }) => id === value)?.label ?? selectedLabel ?? (deletedError ? '' : `#${value}`)
  const combobox = (
    <Combobox
      placeholder={placeholder}
      disabled={disabled}
      selectedText={value === null ? '' : selectedText}
      findRows={search =>
        (data ?? [])
          .filter(option => someTextMatchesSearch(search, option.label, option.searchText))
          .map(({ id, label: content, isDisabled }) => ({
            key: String(id),
            content,
            isDisabled,
            isSelected: id === value,
          }))
      }
      noneRow={noneLabel ? { key: NONE, content: noneLabel, isSelected: value === null } : undefined}
      emptyMessage={
        data
          ? (emptyMessage ?? t('phoneNumbers.create.noStateProvinceMatches'))
          : t('extensions.common.loading')
      }
      // The service may work again by now, and a colleague may have created the missing record.
      inputProps={{ onFocus: () => (error || deletedError) && refetch() }}
      onSelect={key => {
        const selected = data?.find(({ id }) => String(id) === key)
        setValue(selected?.id ?? null)
        if (selected) onSelect?.(selected)
      }}
    />
  )
  return (
    <FormField {...{ label, help, required, disabled }} error={form.getError(name) ?? deletedError}>
      {/* The field with the stored selection is visible while the list loads. */}
      <QueryContent query={options} layout="alert" loading={combobox}>
        {() => combobox}
      </QueryContent>
    </FormField>
  )
}
