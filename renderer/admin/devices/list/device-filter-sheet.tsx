import { useQuery } from '@tanstack/react-query'
import type { ParseKeys } from 'i18next'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { DeviceFilter } from '@/core/service/devices'
import { FormField } from '@/ui/fields/form-field'
import { VantriInput } from '@/ui/fields/vantri-input'
import { FilterSheet } from '@/ui/filter/filter-sheet'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Dropdown } from '@/ui/select/dropdown'
import { type DeviceModel, deviceModelsQuery } from '../device-queries'

interface DeviceFilterSheetProps {
  open: boolean
  filter: DeviceFilter
  onApply: (filter: DeviceFilter) => void
  onClose: () => void
}

export function countDeviceFilters(filter: DeviceFilter): number {
  return Object.values(filter).filter(value => value !== undefined).length
}

export function DeviceFilterSheet({ open, filter, onApply, onClose }: DeviceFilterSheetProps) {
  const { t } = useTranslation()
  const [pending, setPending] = useState(filter)
  // Opening the sheet discards earlier changes that were not applied.
  const [wasOpen, setWasOpen] = useState(open)
  if (open !== wasOpen) {
    setWasOpen(open)
    if (open) setPending(filter)
  }
  const change = (changes: DeviceFilter) => setPending(current => ({ ...current, ...changes }))
  const version = pending.firmware_version
  return (
    <FilterSheet
      open={open}
      title={t('devices.filters.title')}
      texts={{
        apply: t('devices.filters.apply'),
        clear: t('devices.filters.clearFilters'),
        cancel: t('devices.common.cancel'),
      }}
      onApply={() => onApply({ ...pending, firmware_version: version?.trim() || undefined })}
      onClear={() => onApply({})}
      onClose={onClose}
    >
      <ModelFields filter={pending} onChange={change} />
      <FormField label={t('devices.filters.firmware')}>
        <VantriInput
          value={version ?? ''}
          placeholder={t('devices.filters.firmwarePlaceholder')}
          onChange={event => change({ firmware_version: event.target.value })}
        />
      </FormField>
      <FilterSelect
        label="devices.filters.warranty"
        value={pending.warranty}
        options={[
          ['unknown', 'devices.filters.warrantyUnknown'],
          ['in_warranty', 'devices.filters.warrantyInWarranty'],
          ['expired', 'devices.filters.warrantyExpired'],
        ]}
        onChange={warranty => change({ warranty })}
      />
      <FilterSelect
        label="devices.filters.transport"
        value={pending.transport}
        options={[
          ['UDP', 'devices.options.transportUdp'],
          ['TCP', 'devices.options.transportTcp'],
          ['TLS', 'devices.options.transportTls'],
        ]}
        onChange={transport => change({ transport })}
      />
      <FilterSelect
        label="devices.filters.jitter"
        value={pending.jitter}
        options={[
          ['normal', 'devices.options.jitterNormal'],
          ['low', 'devices.options.jitterLow'],
          ['high', 'devices.options.jitterHigh'],
        ]}
        onChange={jitter => change({ jitter })}
      />
      <FilterSelect
        label="devices.filters.sidecar"
        value={pending.sidecar_enabled}
        options={[
          [true, 'devices.common.yes'],
          [false, 'devices.common.no'],
        ]}
        onChange={sidecar_enabled => change({ sidecar_enabled })}
      />
      <FilterSelect
        label="devices.filters.provisioning"
        value={pending.provisioning}
        options={[
          ['enabled', 'devices.filters.provisioningEnabled'],
          ['disabled', 'devices.filters.provisioningDisabled'],
          ['changes_pending', 'devices.filters.provisioningChangesPending'],
        ]}
        onChange={provisioning => change({ provisioning })}
      />
    </FilterSheet>
  )
}

interface FilterSelectProps<Value> {
  label: ParseKeys
  value: Value | undefined
  options: readonly (readonly [value: Value, label: ParseKeys])[]
  onChange: (value: Value | undefined) => void
}

function FilterSelect<const Value>({ label, value, options, onChange }: FilterSelectProps<Value>) {
  const { t } = useTranslation()
  return (
    <FormField label={t(label)}>
      <Dropdown
        items={[
          { value: -1, content: t('devices.common.all') },
          ...options.map(([, text], index) => ({ value: index, content: t(text) })),
        ]}
        selectedValue={options.findIndex(([optionValue]) => optionValue === value)}
        onSelect={index => onChange(options[index]?.[0])}
      />
    </FormField>
  )
}

interface ModelFieldsProps {
  filter: DeviceFilter
  onChange: (changes: DeviceFilter) => void
}

/** The filters for make and model. Selecting another make clears the model. */
function ModelFields({ filter, onChange }: ModelFieldsProps) {
  const { t, i18n } = useTranslation()
  const { manufacturer_id: make, device_model: selectedModel } = filter
  const modelsQuery = useQuery(deviceModelsQuery())
  return (
    <QueryContent query={modelsQuery}>
      {models => {
        const all = { value: 0, content: t('devices.common.all') }
        const makes = new Map<number, string>()
        for (const { manufacturer_id: id, manufacturer_name: name } of models) {
          if (!makes.has(id)) makes.set(id, name)
        }
        const sorted = [...makes].sort((one, other) => one[1].localeCompare(other[1], i18n.resolvedLanguage))
        const modelsOfMake = models.filter(model => make === undefined || model.manufacturer_id === make)
        return (
          <>
            <FormField label={t('devices.filters.make')}>
              <Dropdown
                items={[all, ...sorted.map(([value, content]) => ({ value, content }))]}
                selectedValue={make ?? 0}
                onSelect={id => onChange({ manufacturer_id: id || undefined, device_model: undefined })}
              />
            </FormField>
            <FormField label={t('devices.filters.model')}>
              <Dropdown
                items={[
                  all,
                  ...modelsOfMake.map(model => ({ value: model.id, content: formatModel(model) })),
                ]}
                selectedValue={selectedModel ?? 0}
                onSelect={id => onChange({ device_model: id || undefined })}
              />
            </FormField>
          </>
        )
      }}
    </QueryContent>
  )
}

function formatModel({ manufacturer_name: manufacturer, name }: DeviceModel): string {
  return `${manufacturer} ${name}`.trim()
}
