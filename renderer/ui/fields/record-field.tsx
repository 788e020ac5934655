import { useTranslation } from 'react-i18next'
import { FormField } from '@/ui/form/form-field'
import { matchesSearch } from '@/ui/menu/row'
import { Loaded } from '@/ui/placeholder/loaded'
import { Combobox } from '@/ui/select/combobox'
import { type ChoicesQuery, useDeletedChoice } from './deleted-choice'
import { type FieldsForm, toChange } from './form-fields'

const NONE = 'none'

type Id = number | string

export interface RecordOption<Key extends Id> {
  id: Key
  label: string
  /** What else it is found by. */
  searchText?: string
  isDisabled?: boolean
}

interface RecordFieldProps<Name extends string, Key extends Id> {
  form: FieldsForm<Record<Name, NoInfer<Key> | null>>
  name: Name
  label: string
  help?: string
  options: ChoicesQuery<RecordOption<Key>>
  /** The options leave out records that may be selected already. */
  isListPartial?: boolean
  /** The words of a choice that is not, or not yet, among them. */
  chosenLabel?: string | undefined
  /** What no choice means; without it there has to be one. */
  noneLabel?: string
  placeholder?: string | undefined
  emptyMessage?: string | undefined
  required?: boolean
  disabled?: boolean
  onChoose?: (option: RecordOption<Key>) => void
}

/** One of the PBX's records, found by its name. */
export function RecordField<Name extends string, Key extends Id = number>({
  form,
  name,
  label,
  help,
  options,
  isListPartial = false,
  chosenLabel,
  noneLabel,
  placeholder = noneLabel ?? '',
  emptyMessage,
  required = false,
  disabled = false,
  onChoose,
}: RecordFieldProps<Name, Key>) {
  const { t } = useTranslation()
  const { data, error: failure, refetch } = options
  const value = form.values[name]
  const deletedError = useDeletedChoice({
    form,
    name,
    choices: options,
    required,
    isListPartial: isListPartial || chosenLabel !== undefined,
  })
  const choose = (id: Key | null) => form.change(toChange(name, id))
  const chosenText =
    data?.find(({ id }) => id === value)?.label ?? chosenLabel ?? (deletedError ? '' : `#${value}`)
  const combobox = (
    <Combobox
      placeholder={placeholder}
      disabled={disabled}
      chosenText={value === null ? '' : chosenText}
      findRows={search =>
        (data ?? [])
          .filter(option => matchesSearch(search, option.label, option.searchText))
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
      inputProps={{ onFocus: () => (failure || deletedError) && refetch() }}
      onChoose={key => {
        const chosen = data?.find(({ id }) => String(id) === key)
        choose(chosen?.id ?? null)
        if (chosen) onChoose?.(chosen)
      }}
    />
  )
  return (
    <FormField {...{ label, help, required, disabled }} error={form.findError(name) ?? deletedError}>
      {/* The stored choice is visible while the list loads. */}
      <Loaded query={options} layout="alert" loading={combobox}>
        {() => combobox}
      </Loaded>
    </FormField>
  )
}
