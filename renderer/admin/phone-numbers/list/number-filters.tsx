import { useTranslation } from 'react-i18next'
import type { PhoneNumberFilter } from '@/core/service/phone-numbers'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { FormField } from '@/ui/fields/form-field'
import { Dropdown } from '@/ui/select/dropdown'
import { getPhoneNumberTypeOptions } from '../number-formats'
import type { LabeledOption } from '../number-queries'
import styles from './numbers-list.module.css'

/** The selected filters. A missing value means no filter. */
export interface SelectedPhoneNumberFilters {
  status?: number | undefined
  type?: string | undefined
  voice_provider?: number | undefined
  sms_provider?: number | undefined
  toll_free?: boolean | undefined
}

export function countPhoneNumberFilters(filters: SelectedPhoneNumberFilters): number {
  return Object.values(filters).filter(value => value !== undefined).length
}

/** Returns the filters for the request. Deleted numbers have a filter of their own instead of a status. */
export function toPhoneNumberFilter(
  { status, ...filters }: SelectedPhoneNumberFilters,
  statuses: readonly LabeledOption[],
): PhoneNumberFilter {
  const isDeleted = statuses.some(({ id, name }) => id === status && name === 'Deleted')
  return { ...filters, ...(isDeleted ? { deleted: true } : { status }) }
}

interface NumberFiltersProps {
  filters: SelectedPhoneNumberFilters
  onChange: (filters: SelectedPhoneNumberFilters) => void
  statuses: readonly LabeledOption[]
  providers: readonly LabeledOption[]
}

export function PhoneNumberFilterFields({ filters, onChange, statuses, providers }: NumberFiltersProps) {
  const { t } = useTranslation()
  const toItems = (options: readonly LabeledOption[]) =>
    options.map(({ id, name }) => ({ value: id, content: name }))
  return (
    <div className={styles.filters}>
      {statuses.length > 0 && (
        <Filter
          label={t('phoneNumbers.filters.status')}
          allLabel={t('phoneNumbers.filters.allStatuses')}
          items={toItems(statuses)}
          value={filters.status}
          onChange={status => onChange({ ...filters, status })}
        />
      )}
      <Filter
        label={t('phoneNumbers.filters.type')}
        allLabel={t('phoneNumbers.filters.allTypes')}
        items={getPhoneNumberTypeOptions(t).map(({ value, label }) => ({ value, content: label }))}
        value={filters.type}
        onChange={type => onChange({ ...filters, type })}
      />
      {providers.length > 0 && (
        <>
          <Filter
            label={t('phoneNumbers.filters.voiceProvider')}
            allLabel={t('phoneNumbers.filters.allProviders')}
            items={toItems(providers)}
            value={filters.voice_provider}
            onChange={voice_provider => onChange({ ...filters, voice_provider })}
          />
          <Filter
            label={t('phoneNumbers.filters.smsProvider')}
            allLabel={t('phoneNumbers.filters.allProviders')}
            items={toItems(providers)}
            value={filters.sms_provider}
            onChange={sms_provider => onChange({ ...filters, sms_provider })}
          />
        </>
      )}
      <Filter
        label={t('phoneNumbers.filters.tollFree')}
        allLabel={t('phoneNumbers.filters.any')}
        items={[
          { value: true, content: t('phoneNumbers.list.yes') },
          { value: false, content: t('phoneNumbers.list.no') },
        ]}
        value={filters.toll_free}
        onChange={toll_free => onChange({ ...filters, toll_free })}
      />
      {countPhoneNumberFilters(filters) > 0 && (
        <VantriButton
          variant={ButtonVariant.Default_100}
          onClick={({ currentTarget }) => {
            // This button disappears with the filters, so the first filter gets the focus.
            currentTarget.parentElement?.querySelector('button')?.focus()
            onChange({})
          }}
        >
          {t('phoneNumbers.filters.clearAll')}
        </VantriButton>
      )}
    </div>
  )
}

interface FilterProps<Value> {
  label: string
  /** The label of the option for no filter. */
  allLabel: string
  items: { value: Value; content: string }[]
  value: Value | undefined
  onChange: (value: Value | undefined) => void
}

function Filter<Value>({ label, allLabel, items, value, onChange }: FilterProps<Value>) {
  return (
    <div className={styles.filter}>
      <FormField label={label}>
        <Dropdown<Value | null>
          items={[{ value: null, content: allLabel }, ...items]}
          selectedValue={value ?? null}
          onSelect={selected => onChange(selected ?? undefined)}
        />
      </FormField>
    </div>
  )
}
