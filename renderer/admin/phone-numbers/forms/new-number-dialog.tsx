import { useMutation, useQuery } from '@tanstack/react-query'
import { getCountryCallingCode } from 'libphonenumber-js/min'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { getDefaultPhoneCountry } from '@/core/formats/phone-numbers'
import type { NewPhoneNumber } from '@/core/service/phone-numbers'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { Checkbox } from '@/ui/fields/checkbox'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import {
  carriersQuery,
  createPhoneNumberOnce,
  phoneNumberStatusesQuery,
  sendingFaxMachineOptionsQuery,
  textRelayIntegrationsQuery,
} from '../number-queries'
import { EmergencyAddressFields } from './address-fields'
import {
  CallerIdPrefixField,
  LocalPresenceField,
  PhoneNumberFormSelectField,
  PhoneNumberNameField,
} from './number-fields'
import styles from './number-forms.module.css'
import {
  EMPTY_EMERGENCY_ADDRESS,
  NEW_PHONE_NUMBER_FORM_VALUES,
  type PhoneNumberFormValues,
  toNewPhoneNumber,
} from './number-values'
import { PhoneNumberTextingFields } from './texting-fields'
import { PhoneNumberTypeAndCarrierFields } from './type-and-carrier-fields'
import { addDialPrefix, validateNewPhoneNumberForm } from './validate-number'

/** The name of the SMS provider for numbers without one. New numbers get it by default. */
const UNASSIGNED_PROVIDER = 'Unassigned'

interface NewNumberDialogProps {
  pbxId: number
  open: boolean
  onClose: () => void
}

export function NewPhoneNumberDialog({ pbxId, open, onClose }: NewNumberDialogProps) {
  const { t } = useTranslation()
  const region = getDefaultPhoneCountry()
  const dialPrefix = `+${getCountryCallingCode(region)}`
  const statuses = useQuery({ ...phoneNumberStatusesQuery(), enabled: open })
  const providers = useQuery({ ...carriersQuery(), enabled: open })
  const faxMachines = useQuery({ ...sendingFaxMachineOptionsQuery(pbxId), enabled: open })
  const integrations = useQuery({ ...textRelayIntegrationsQuery(pbxId), enabled: open })

  const numberField = useRef<HTMLInputElement>(null)
  const [createsMore, setCreatesMore] = useState(false)
  /** The initial values of the next number. */
  const [initialValues, setInitialValues] = useState(NEW_PHONE_NUMBER_FORM_VALUES)
  /** Fields that the user has left. Their errors are shown before saving. */
  const [visitedFields, setVisitedFields] = useState<readonly (keyof PhoneNumberFormValues)[]>([])
  const markVisited = (field: keyof PhoneNumberFormValues) => setVisitedFields(fields => [...fields, field])

  const creation = useMutation({
    mutationFn: (number: NewPhoneNumber) => createPhoneNumberOnce(number),
    onSuccess: () => showSuccessToast({ message: t('phoneNumbers.list.toast.createSuccess') }),
    onError: failure => showApiErrorToast(failure, { title: t('phoneNumbers.list.toast.createFailed') }),
  })
  // If the providers failed to load, the number can be created without one.
  const hasProviders = providers.data ? providers.data.length > 0 : providers.errorUpdateCount === 0
  const check = (values: PhoneNumberFormValues) =>
    validateNewPhoneNumberForm(t, values, { dialPrefix, hasProviders, region })
  const unassignedProviderId = providers.data?.find(({ name }) => name === UNASSIGNED_PROVIDER)?.id ?? null
  const form = useRecordForm({
    saved: { ...initialValues, sms_provider: initialValues.sms_provider ?? unassignedProviderId },
    validate: check,
    save: async values => {
      await creation.mutateAsync(toNewPhoneNumber(values, addDialPrefix(dialPrefix, values.number), pbxId))
      return values
    },
    onSaved: values => {
      if (!createsMore) return close()
      resetForm({ ...values, number: '', name: '', ...EMPTY_EMERGENCY_ADDRESS })
      requestAnimationFrame(() => numberField.current?.focus())
    },
  })
  const resetForm = (values: PhoneNumberFormValues) => {
    setInitialValues(values)
    setVisitedFields([])
    form.discardChanges()
  }
  const close = () => {
    resetForm(NEW_PHONE_NUMBER_FORM_VALUES)
    onClose()
  }
  const errors = check(form.values)
  const getError = (field: keyof PhoneNumberFormValues) =>
    form.getError(field) ?? (visitedFields.includes(field) ? errors[field] : undefined)
  const fields = { ...form, getError }
  const numberError = getError('number')
  return (
    <FormDialog
      open={open}
      maxWidth="46rem"
      title={t('phoneNumbers.create.title')}
      form={form}
      saveLabel={t('phoneNumbers.create.saveButton')}
      canSave={!form.isBlocked}
      cancelLabel={t('phoneNumbers.edit.cancel')}
      footerControl={
        <Checkbox checked={createsMore} onCheckedChange={setCreatesMore}>
          {t('phoneNumbers.create.createMore')}
        </Checkbox>
      }
      onClose={close}
    >
      <FormField
        data-wide
        label={t('phoneNumbers.create.numberLabel')}
        required
        help={!numberError && t('phoneNumbers.create.numberHelpWithPrefix')}
        error={numberError}
      >
        <div className={styles.numberInput}>
          <span className={styles.prefix}>{dialPrefix}</span>
          <VantriInput
            ref={numberField}
            type="tel"
            autoComplete="off"
            placeholder="(201) 555-0123"
            value={form.values.number}
            onBlur={() => markVisited('number')}
            onChange={event => form.change({ number: event.currentTarget.value })}
          />
        </div>
      </FormField>
      <PhoneNumberNameField form={fields} onBlur={() => markVisited('name')} />
      <PhoneNumberTypeAndCarrierFields form={fields} statuses={statuses} providers={providers} isNew />
      <PhoneNumberFormSelectField
        form={fields}
        field="fax_extension"
        isWide
        label={t('phoneNumbers.edit.sendFaxesFromLabel')}
        noneLabel={t('phoneNumbers.edit.usePbxDefault')}
        optionsQuery={faxMachines}
      />
      <div data-wide className={styles.fields}>
        <CallerIdPrefixField form={fields} />
        <LocalPresenceField form={fields} />
      </div>
      <h3 className={styles.heading}>{t('phoneNumbers.edit.e911Section')}</h3>
      <EmergencyAddressFields form={fields} />
      <h3 className={styles.heading}>{t('phoneNumbers.edit.smsSection')}</h3>
      <PhoneNumberTextingFields form={fields} integrations={integrations} />
    </FormDialog>
  )
}
