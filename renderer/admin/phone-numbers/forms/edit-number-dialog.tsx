import { useMutation, useQuery } from '@tanstack/react-query'
import type { FormEvent } from 'react'
import { useTranslation } from 'react-i18next'
import { showRejectionToast } from '@/core/announcements/rejection-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { omitFields } from '@/core/formats/omit-fields'
import { getDefaultPhoneCountry } from '@/core/formats/phone-numbers'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { CollapsibleSection } from '@/ui/card/folding-section'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { useDeletedChoice } from '@/ui/fields/deleted-choice'
import { useRecordForm } from '@/ui/fields/record-form'
import { formatNumber } from '../number-formats'
import {
  destinationsQuery,
  faxMachinesQuery,
  integrationsQuery,
  numberRecordQuery,
  providersQuery,
  statusesQuery,
  updateNumber,
} from '../number-queries'
import { AddressFields } from './address-fields'
import { CarrierFields } from './carrier-fields'
import { ExtensionField } from './extension-field'
import { ChoiceField, LocalPresenceField, NameField, SourceTrackingField } from './number-fields'
import styles from './number-forms.module.css'
import { type NumberValues, pickNumberChanges, toNumberChange, toNumberValues } from './number-values'
import { TextingFields } from './texting-fields'
import { validateNumber } from './validate-number'

interface NumberUpdate {
  changes: Partial<NumberValues>
  deletedFields: readonly string[]
}

interface EditNumberDialogProps {
  record: PhoneNumberRecord
  /** Whether the user is staff, who see more fields than the administrators of the PBX. */
  isInternal: boolean
  open: boolean
  onClose: () => void
}

export function EditNumberDialog({ record, isInternal, open, onClose }: EditNumberDialogProps) {
  const { t } = useTranslation()
  const { id, pbx_id: pbxId } = record
  const destinations = useQuery({ ...destinationsQuery(pbxId), enabled: open })
  const faxMachines = useQuery({ ...faxMachinesQuery(pbxId), enabled: open })
  const statuses = useQuery({ ...statusesQuery(), enabled: open && isInternal })
  const providers = useQuery({ ...providersQuery(), enabled: open && isInternal })
  const integrations = useQuery({ ...integrationsQuery(pbxId), enabled: open && isInternal })
  const choices = [
    { field: 'extension_uuid', query: destinations },
    { field: 'fax_extension', query: faxMachines },
    { field: 'status', query: statuses },
    { field: 'voice_provider', query: providers },
    { field: 'sms_provider', query: providers },
    { field: 'integration', query: integrations },
  ] as const
  const update = useMutation({
    mutationFn: ({ changes, deletedFields }: NumberUpdate) =>
      updateNumber(id, current => {
        const change = omitFields(toNumberChange(current, changes), deletedFields)
        // Fields that the user could not see are not sent, so the service keeps their values.
        for (const { field, query } of choices) {
          const isHidden = query.data ? query.data.length === 0 : query.errorUpdateCount > 0
          if (isHidden && !(field in changes)) delete change[field]
        }
        return change
      }),
    onSuccess: async saved => {
      await updateCachedRecord(numberRecordQuery(id).queryKey, saved)
      showSuccessToast({ message: t('phoneNumbers.detail.toast.updateSuccess') })
    },
    onError: failure => showRejectionToast(failure, { title: t('phoneNumbers.detail.toast.updateFailed') }),
  })
  const check = (values: NumberValues) =>
    validateNumber(t, values, { region: getDefaultPhoneCountry(), hasAddress: isInternal })
  const form = useRecordForm({
    saved: toNumberValues(record),
    check,
    save: (values, changes, _way, deletedFields) =>
      update.mutateAsync({ changes: pickNumberChanges(values, changes), deletedFields }),
    onSaved: onClose,
  })
  const deletedFaxMachine = useDeletedChoice({
    form,
    name: 'fax_extension',
    choices: faxMachines,
    // The list is also empty if the user may not read it.
    isListPartial: faxMachines.data?.length === 0,
  })
  const faults = { fax_extension: deletedFaxMachine, ...check(form.values) }
  // Errors are shown before saving, because the save button is disabled while there are any.
  const findError = (field: keyof NumberValues) => faults[field] ?? form.findError(field)
  const fields = { ...form, findError }
  const submit = async (event?: FormEvent) => {
    // Enter also submits a form without changes.
    if (form.hasChanges) return form.submit(event)
    event?.preventDefault()
  }
  const hidden = faults.caller_identification
    ? { field: t('phoneNumbers.edit.callerIdLabel'), fault: faults.caller_identification }
    : faults.campaign_id && { field: t('phoneNumbers.edit.campaignIdLabel'), fault: faults.campaign_id }

  const { e911_address, e911_city, e911_state } = form.values
  const place = [e911_address, e911_city, e911_state].filter(Boolean).join(', ')
  return (
    <FormDialog
      open={open}
      maxWidth="46rem"
      title={t('phoneNumbers.edit.titleWithNumber', { number: formatNumber(record.number) })}
      form={{ ...form, submit }}
      saveLabel={t('phoneNumbers.edit.save')}
      canSave={form.hasChanges && form.isComplete}
      cancelLabel={t('phoneNumbers.edit.cancel')}
      note={!isInternal && hidden && t('phoneNumbers.edit.staffOnlyFault', hidden)}
      onClose={onClose}
    >
      <NameField form={fields} />
      <ExtensionField form={fields} current={record.extension} destinations={destinations} />
      <ChoiceField
        form={fields}
        field="fax_extension"
        isWide
        label={t('phoneNumbers.edit.sendFaxesFromLabel')}
        none={t('phoneNumbers.edit.usePbxDefault')}
        choices={faxMachines}
      />
      <div data-wide className={styles.fields}>
        <SourceTrackingField form={fields} />
        <LocalPresenceField form={fields} />
      </div>
      {isInternal && (
        <>
          <div data-wide>
            <CollapsibleSection
              title={t('phoneNumbers.edit.e911Section')}
              note={place || t('phoneNumbers.edit.e911NotConfigured')}
              isOpenAtFirst={Object.values(record.e911_information ?? {}).some(Boolean)}
              hasFault={Boolean(faults.e911_address)}
            >
              <AddressFields form={fields} />
            </CollapsibleSection>
          </div>
          <div data-wide>
            <CollapsibleSection
              title={t('phoneNumbers.edit.advancedSection')}
              isRequired
              isOpenAtFirst={false}
              hasFault={Boolean(faults.caller_identification)}
            >
              <CarrierFields form={fields} statuses={statuses} providers={providers} />
            </CollapsibleSection>
          </div>
          <div data-wide>
            <CollapsibleSection
              title={t('phoneNumbers.edit.smsSection')}
              isOpenAtFirst={Boolean(record.sms_activated_at)}
              hasFault={Boolean(faults.campaign_id)}
            >
              <TextingFields form={fields} integrations={integrations} />
            </CollapsibleSection>
          </div>
        </>
      )}
    </FormDialog>
  )
}
