/*
 * Lets the user edit the emergency address of a number, with one banner for errors about the
 * address as a whole. Values and changes go through the `form` of the caller, and no state is kept
 * here. Only the error lookup is adapted, so that the message in the banner is not repeated under
 * the first field.
 */
import { useTranslation } from 'react-i18next'
import { FormField } from '@/ui/fields/form-field'
import { StateProvinceCombobox } from '@/ui/select/state-province-combobox'
import { AlertBanner } from '@/ui/text/alert-banner'
import { type PhoneNumberFieldsProps, PhoneNumberFormTextField } from './number-fields'
import styles from './number-forms.module.css'

/** The fields for the address to which emergency calls from the number send help. */
export function EmergencyAddressFields({ form }: PhoneNumberFieldsProps) {
  const { t } = useTranslation()
  const addressError = form.getError('e911_address')
  // `addressError` is about the whole address and is shown above the fields. The first field only shows if it is empty.
  const firstFieldError =
    addressError && !form.values.e911_address ? t('webhooks.common.required') : undefined
  // A copy, so that the `form` of the caller keeps its own `getError`. The text fields get this
  // copy, while the state field reads `form` directly, as its errors need no change.
  const fields = {
    ...form,
    // With an address error and the street filled in, only the banner shows. If the street is
    // empty, its field is also marked as required. Errors of the other fields pass through
    // unchanged.
    getError: (field: Parameters<typeof form.getError>[0]) =>
      field === 'e911_address' ? firstFieldError : form.getError(field),
  }
  return (
    <div data-wide className={styles.fields}>
      <div role="alert" data-wide className={styles.alert}>
        {addressError && <AlertBanner>{addressError}</AlertBanner>}
      </div>
      <PhoneNumberFormTextField
        form={fields}
        field="e911_address"
        label={t('phoneNumbers.edit.e911AddressLabel')}
      />
      <PhoneNumberFormTextField
        form={fields}
        field="e911_address_2"
        label={t('phoneNumbers.edit.e911Address2Label')}
      />
      <PhoneNumberFormTextField
        form={fields}
        field="e911_city"
        label={t('phoneNumbers.edit.e911CityLabel')}
      />
      <FormField label={t('phoneNumbers.edit.e911StateLabel')} error={form.getError('e911_state')}>
        <StateProvinceCombobox
          variant="phoneNumber"
          allowEmpty
          value={form.values.e911_state}
          onValueChange={e911_state => form.change({ e911_state })}
          placeholder={t('phoneNumbers.create.searchStateProvince')}
          emptySearchMessage={t('phoneNumbers.create.noStateProvinceMatches')}
        />
      </FormField>
      <PhoneNumberFormTextField
        form={fields}
        field="e911_postal_code"
        label={t('phoneNumbers.edit.e911PostalCodeLabel')}
      />
      <p data-wide className={styles.help}>
        {t('phoneNumbers.edit.e911Disclaimer')}
      </p>
    </div>
  )
}
