/*
 * Offers the choices for the type, status and carriers of a number, along with its caller ID. The
 * types are worked out here, while the statuses and carriers come from queries that the caller
 * runs and passes in. What is selected is held by the `form` of the caller.
 */
import { useTranslation } from 'react-i18next'
import { FormField } from '@/ui/fields/form-field'
import { Dropdown } from '@/ui/select/dropdown'
import { formatType, getTypeOptions } from '../number-formats'
import { ChoiceField, type NumberFieldsProps, type OptionsQuery, TextField } from './number-fields'
import styles from './number-forms.module.css'

interface CarrierFieldsProps extends NumberFieldsProps {
  statuses: OptionsQuery
  /**
   * One list serves both the voice and the SMS carrier.
   */
  providers: OptionsQuery
  /**
   * A new number must be given a type and a status, and its type list starts with an empty choice.
   * The voice carrier is required either way, and the SMS carrier never is.
   */
  isNew?: boolean
}

/** The fields for the type, status, carriers and caller ID of a number. */
export function CarrierFields({ form, statuses, providers, isNew = false }: CarrierFieldsProps) {
  const { t } = useTranslation()
  const { type } = form.values
  // If the offered types are A and B and the number has type C, the list reads C, A, B. An empty
  // type adds nothing.
  const types = getTypeOptions(t)
  // An older number may have a type that is no longer offered. It can be kept.
  const own =
    type && !types.some(({ value }) => value === type) ? [{ value: type, label: formatType(t, type) }] : []
  return (
    <div data-wide className={styles.fields}>
      <FormField label={t('phoneNumbers.edit.typeLabel')} required={isNew} error={form.findError('type')}>
        <Dropdown
          items={[
            ...(isNew ? [{ value: '', content: t('phoneNumbers.create.selectType') }] : []),
            ...[...own, ...types].map(({ value, label }) => ({ value, content: label })),
          ]}
          selectedValue={type}
          onSelect={next => form.change({ type: next })}
        />
      </FormField>
      <ChoiceField
        form={form}
        field="status"
        label={t('phoneNumbers.edit.statusLabel')}
        none={t('phoneNumbers.edit.selectStatus')}
        choices={statuses}
        required={isNew}
      />
      <ChoiceField
        form={form}
        field="voice_provider"
        label={t('phoneNumbers.edit.voiceProviderLabel')}
        none={t('phoneNumbers.edit.selectProvider')}
        choices={providers}
        required
      />
      <ChoiceField
        form={form}
        field="sms_provider"
        label={t('phoneNumbers.edit.smsProviderLabel')}
        choices={providers}
      />
      <TextField
        form={form}
        field="caller_identification"
        label={t('phoneNumbers.edit.callerIdLabel')}
        maxLength={15}
      />
    </div>
  )
}
