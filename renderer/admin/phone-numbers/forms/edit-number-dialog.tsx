/*
 * Lets a user edit a phone number in a dialog, from loading the option lists to saving. The form
 * starts from `record` and hands its changes to a mutation, which builds the request body, updates
 * the cached record and reports the result in a toast. The values are also validated on each
 * render, and those errors reach the fields through a wrapped `getError`. Staff get three more
 * sections, while other users get a note about certain errors in fields that are not shown to
 * them.
 */
import { useMutation, useQuery } from '@tanstack/react-query'
import type { FormEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { omitFields } from '@/core/formats/omit-fields'
import { getDefaultPhoneCountry } from '@/core/formats/phone-numbers'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { CollapsibleSection } from '@/ui/card/collapsible-section'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { useDeletedOptionError } from '@/ui/fields/deleted-option'
import { useRecordForm } from '@/ui/fields/record-form'
import { formatPhoneNumberNationalIfUs } from '../number-formats'
import {
  carriersQuery,
  destinationExtensionsQuery,
  phoneNumberStatusesQuery,
  phoneNumberWithDiagnosticsQuery,
  refetchAndUpdatePhoneNumber,
  sendingFaxMachineOptionsQuery,
  textRelayIntegrationsQuery,
} from '../number-queries'
import { EmergencyAddressFields } from './address-fields'
import { DestinationExtensionField } from './extension-field'
import {
  CallerIdPrefixField,
  LocalPresenceField,
  PhoneNumberFormSelectField,
  PhoneNumberNameField,
} from './number-fields'
import styles from './number-forms.module.css'
import {
  addDependentPhoneNumberFields,
  type PhoneNumberFormValues,
  toPhoneNumberFormValues,
  toPhoneNumberUpdateBody,
} from './number-values'
import { PhoneNumberTextingFields } from './texting-fields'
import { PhoneNumberTypeAndCarrierFields } from './type-and-carrier-fields'
import { validatePhoneNumberForm } from './validate-number'

/**
 * What the form passes to the mutation for one save: the changed values, and the names of fields
 * to take out of the request body.
 */
interface NumberUpdate {
  changes: Partial<PhoneNumberFormValues>
  deletedFields: readonly string[]
}

interface EditNumberDialogProps {
  record: PhoneNumberRecord
  /** Whether the user is staff, who see more fields than the administrators of the PBX. */
  isInternal: boolean
  open: boolean
  onClose: () => void
}

export function EditPhoneNumberDialog({ record, isInternal, open, onClose }: EditNumberDialogProps) {
  const { t } = useTranslation()
  const { id, pbx_id: pbxId } = record
  // Nothing is requested from here until the dialog opens. The three lists further down belong to
  // staff sections, so they are not requested for other users.
  const destinations = useQuery({ ...destinationExtensionsQuery(pbxId), enabled: open })
  const faxMachines = useQuery({ ...sendingFaxMachineOptionsQuery(pbxId), enabled: open })
  const statuses = useQuery({ ...phoneNumberStatusesQuery(), enabled: open && isInternal })
  const providers = useQuery({ ...carriersQuery(), enabled: open && isInternal })
  const integrations = useQuery({ ...textRelayIntegrationsQuery(pbxId), enabled: open && isInternal })
  // Pairs each field with the query that supplies its options, for the check before saving. The
  // carriers appear twice because two fields use that list. `as const` keeps the field names as
  // literal types, so they can serve as keys of the request body.
  const optionQueries = [
    { field: 'extension_uuid', query: destinations },
    { field: 'fax_extension', query: faxMachines },
    { field: 'status', query: statuses },
    { field: 'voice_provider', query: providers },
    { field: 'sms_provider', query: providers },
    { field: 'integration', query: integrations },
  ] as const
  const update = useMutation({
    mutationFn: ({ changes, deletedFields }: NumberUpdate) =>
      refetchAndUpdatePhoneNumber(id, current => {
        // The body is built from the `current` record that the callback receives, not from the
        // `record` prop, which may have become outdated while the dialog was open.
        const change = omitFields(toPhoneNumberUpdateBody(current, changes), deletedFields)
        // Fields that the user could not see are not sent, so the service keeps their values.
        for (const { field, query } of optionQueries) {
          // An empty list counts as hidden, and so does a list that has failed to load and has no
          // data. The error count is used because it stays above zero during a new attempt. A list
          // that is still on its first load does not count as hidden.
          const isHidden = query.data ? query.data.length === 0 : query.errorUpdateCount > 0
          // A value that the user did change is kept in the body, even if its list is now empty.
          if (isHidden && !(field in changes)) delete change[field]
        }
        return change
      }),
    // `mutateAsync` settles only after this has finished, so the cached record is up to date
    // before the form learns that the save succeeded.
    onSuccess: async saved => {
      await updateCachedRecord(phoneNumberWithDiagnosticsQuery(id).queryKey, saved)
      showSuccessToast({ message: t('phoneNumbers.detail.toast.updateSuccess') })
    },
    // The toast does not swallow the failure: `mutateAsync` still rejects, so the form also learns
    // that the save failed.
    onError: failure => showApiErrorToast(failure, { title: t('phoneNumbers.detail.toast.updateFailed') }),
  })
  // The form uses this for its own validation, and the render below uses it to find errors early,
  // so both follow the same rules.
  const check = (values: PhoneNumberFormValues) =>
    validatePhoneNumberForm(t, values, { region: getDefaultPhoneCountry(), hasAddress: isInternal })
  const form = useRecordForm({
    saved: toPhoneNumberFormValues(record),
    validate: check,
    // Dependent fields are added before the mutation runs. They therefore count as changes there
    // and are not dropped when their list is hidden.
    save: (values, changes, _saveButton, deletedFields) =>
      update.mutateAsync({ changes: addDependentPhoneNumberFields(values, changes), deletedFields }),
    onSaved: onClose,
  })
  const deletedFaxMachine = useDeletedOptionError({
    form,
    name: 'fax_extension',
    options: faxMachines,
    // The list is also empty if the user may not read it.
    isListPartial: faxMachines.data?.length === 0,
  })
  // The result of `check` is spread last, so if it has an entry for `fax_extension`, that entry
  // replaces the error about a deleted fax machine.
  const errors = { fax_extension: deletedFaxMachine, ...check(form.values) }
  // Errors are shown before saving, because the save button is disabled while there are any.
  const getError = (field: keyof PhoneNumberFormValues) => errors[field] ?? form.getError(field)
  // The fields get this object, so they show the early errors first and those of the form
  // otherwise. The dialog itself gets `form` with `submit` replaced.
  const fields = { ...form, getError }
  const submit = async (event?: FormEvent) => {
    // Enter also submits a form without changes.
    if (form.hasChanges) return form.submit(event)
    // Without this, the browser would submit the form itself and reload the page.
    event?.preventDefault()
  }
  // Only one error fits in the note, and the caller ID goes first. Staff don't get the note,
  // because they can see both fields.
  const hiddenError = errors.caller_identification
    ? { field: t('phoneNumbers.edit.callerIdLabel'), fault: errors.caller_identification }
    : errors.campaign_id && { field: t('phoneNumbers.edit.campaignIdLabel'), fault: errors.campaign_id }

  // The summary beside the section title follows the values as they are typed. Empty parts are
  // left out, so a street "1 Main St" without a city and the state "TX" give "1 Main St, TX".
  const { e911_address, e911_city, e911_state } = form.values
  const address = [e911_address, e911_city, e911_state].filter(Boolean).join(', ')
  return (
    <FormDialog
      open={open}
      maxWidth="46rem"
      title={t('phoneNumbers.edit.titleWithNumber', { number: formatPhoneNumberNationalIfUs(record.number) })}
      form={{ ...form, submit }}
      saveLabel={t('phoneNumbers.edit.save')}
      canSave={form.hasChanges && form.isComplete}
      cancelLabel={t('phoneNumbers.edit.cancel')}
      note={!isInternal && hiddenError && t('phoneNumbers.edit.staffOnlyFault', hiddenError)}
      onClose={onClose}
    >
      <PhoneNumberNameField form={fields} />
      <DestinationExtensionField form={fields} current={record.extension} destinations={destinations} />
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
      {isInternal && (
        <>
          <div data-wide>
            <CollapsibleSection
              title={t('phoneNumbers.edit.e911Section')}
              note={address || t('phoneNumbers.edit.e911NotConfigured')}
              isInitiallyOpen={Object.values(record.e911_information ?? {}).some(Boolean)}
              hasError={Boolean(errors.e911_address)}
            >
              <EmergencyAddressFields form={fields} />
            </CollapsibleSection>
          </div>
          <div data-wide>
            <CollapsibleSection
              title={t('phoneNumbers.edit.advancedSection')}
              isRequired
              isInitiallyOpen={false}
              hasError={Boolean(errors.caller_identification)}
            >
              <PhoneNumberTypeAndCarrierFields form={fields} statuses={statuses} providers={providers} />
            </CollapsibleSection>
          </div>
          <div data-wide>
            <CollapsibleSection
              title={t('phoneNumbers.edit.smsSection')}
              isInitiallyOpen={Boolean(record.sms_activated_at)}
              hasError={Boolean(errors.campaign_id)}
            >
              <PhoneNumberTextingFields form={fields} integrations={integrations} />
            </CollapsibleSection>
          </div>
        </>
      )}
    </FormDialog>
  )
}
