import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { Device, DevicePurchaseSource } from '@/core/service/devices'
import { formatDateTime } from '@/core/texts/moments'
import { DetailSection } from '@/ui/card/detail-section'
import { SelectField, TextField } from '@/ui/fields/form-fields'
import { normalizeDeviceModelFields } from '../device-queries'
import { MacAddressInput } from '../model/mac-address-input'
import { ModelSelect } from '../model/model-select'
import { ReadOnlyField } from './read-only-field'
import type { DeviceFormState } from './use-device-form'

const SOURCES: readonly { value: DevicePurchaseSource; content: string }[] = [
  { value: 'vantri-new', content: 'devices.options.sourceVantri' },
  { value: 'vantri-refurbished', content: 'devices.options.sourceRefurbished' },
  { value: 'customer', content: 'devices.options.sourceCustomer' },
]

interface DeviceInfoSectionProps {
  form: DeviceFormState
  device: Device | undefined
  /** Only staff see the source and the warranty. */
  isStaff: boolean
}

export function DeviceInfoSection({ form, device, isStaff }: DeviceInfoSectionProps) {
  const { t } = useTranslation()
  const { values, mac, options, disabled } = form
  const models = useMemo(() => {
    const { device_model: id, device_model_name: name } = device ?? {}
    const availableModels = options.models ?? []
    if (!id || availableModels.some(model => model.id === id)) return availableModels
    // The model was removed from the catalog, or the catalog has not loaded yet.
    return [
      ...availableModels,
      normalizeDeviceModelFields({ id, name: name || t('devices.row.modelFallback', { id }) }),
    ]
  }, [options.models, device, t])
  return (
    <DetailSection title={t('devices.form.deviceInfo')}>
      <ModelSelect
        value={values.device_model}
        models={models}
        error={form.getError('device_model')}
        required
        onChange={form.changeModel}
      />
      <MacAddressInput
        value={values.device_mac_address}
        error={form.getError('device_mac_address')}
        validating={mac.isChecking}
        disabled={disabled}
        required
        confirmOnGenerate={device !== undefined}
        showProvisioningCopy={device !== undefined}
        onChange={form.changeAddress}
        onBlur={() => void mac.check(values.device_mac_address)}
        onEnterKey={() => void form.submit()}
      />
      {isStaff && (
        <>
          <TextField
            {...{ form, disabled }}
            name="warranty_expires_at"
            type="date"
            label={t('devices.form.warrantyExpiresAt')}
          />
          <SelectField
            {...{ form, disabled }}
            name="source"
            label={t('devices.form.source')}
            items={SOURCES}
          />
        </>
      )}
      {device && (
        <>
          <ReadOnlyField
            label={t('devices.form.lastProvisionedTime')}
            value={formatProvisioningTime(device.last_provisioned_time)}
          />
          <ReadOnlyField
            label={t('devices.form.lastProvisionedFrom')}
            value={device.last_provisioned_from ?? ''}
          />
        </>
      )}
    </DetailSection>
  )
}

/** Formats the time of the last provisioning. Old phones report free text, which is returned unchanged. */
function formatProvisioningTime(moment: string | null): string {
  if (!moment) return ''
  return Number.isNaN(Date.parse(moment)) ? moment : formatDateTime(moment)
}
