import { memo, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { FormField } from '@/ui/fields/form-field'
import type { MenuItemDefinition } from '@/ui/menu/anchored-menu'
import { Dropdown } from '@/ui/select/dropdown'
import type { DeviceModel } from '../device-queries'

/** The models that are listed first. */
const COMMON_MODELS = ['T73W', 'T85W', 'T87W', 'AX83H', 'T34W', 'W70B', 'T54W', 'T57W', 'T53']

interface ModelSelectProps {
  /** The id of a model, or an empty string. */
  value: number | ''
  onChange: (id: number | '') => void
  models: readonly DeviceModel[]
  disabled?: boolean
  error?: string | undefined
  required?: boolean
}

/** Selects a phone model. The common models come first, then all models by manufacturer. */
export const ModelSelect = memo(function ModelSelect({
  value,
  onChange,
  models,
  disabled = false,
  error,
  required = false,
}: ModelSelectProps) {
  const { t } = useTranslation()
  const commonTitle = t('devices.form.mostCommonYealink')
  const items = useMemo(() => groupModels(models, commonTitle), [models, commonTitle])
  return (
    <FormField label={t('devices.form.model')} {...{ error, required }}>
      <Dropdown
        items={items}
        selectedValue={value}
        placeholder={t('devices.form.selectModel')}
        onSelect={onChange}
        disabled={disabled}
      />
    </FormField>
  )
})

function groupModels(models: readonly DeviceModel[], commonTitle: string): MenuItemDefinition<number | ''>[] {
  const toItem = (section: string) => (model: DeviceModel) => ({
    value: model.id,
    content: model.name,
    section,
  })
  // If the catalog contains a name twice, the later entry is the newer one.
  const modelsByName = new Map(models.map(model => [model.name.replace(/\s/g, '').toUpperCase(), model]))
  const common = COMMON_MODELS.flatMap(name => modelsByName.get(name) ?? [])
  const getManufacturer = (model: DeviceModel) => model.manufacturer_name ?? ''
  const modelsByManufacturer = models.toSorted((one, other) =>
    getManufacturer(one).localeCompare(getManufacturer(other)),
  )
  return [
    ...common.map(toItem(commonTitle)),
    ...modelsByManufacturer.map(model => toItem(getManufacturer(model))(model)),
  ]
}
