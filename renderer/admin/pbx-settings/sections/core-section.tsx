import { useTranslation } from 'react-i18next'
import type { StaffPbxRecord } from '@/core/service/staff-pbx-settings'
import type { StaffPbxSystemSettings } from '@/core/service/system-settings'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DetailSection } from '@/ui/card/detail-section'
import { Checkbox } from '@/ui/fields/checkbox'
import { TextField } from '@/ui/fields/form-fields'
import { RecordSelectField } from '@/ui/fields/record-field'
import type { RecordFormState } from '@/ui/fields/record-form'
import { getProviderGatewayOptions } from '../gateway-options'
import styles from '../pbx-settings.module.css'
import { CompanyField, useCompanySearch } from '../pickers/company-field'
import type { PbxSettingsFormValues } from '../settings-values'
import type { PbxSettingsOptions } from '../use-pbx-settings-options'

export interface PbxSettingsSectionProps {
  form: RecordFormState<PbxSettingsFormValues>
  pbxId: number
  settings: StaffPbxSystemSettings
  lookups: PbxSettingsOptions
}

const GATEWAYS = [
  { name: 'provider_gateway_id', label: 'providerGateway', use: 'outbound' },
  { name: 'emergency_provider_gateway_id', label: 'emergencyProviderGateway', use: 'emergency' },
  { name: 'international_provider_gateway_id', label: 'internationalProviderGateway', use: 'international' },
] as const

/** The company of the PBX, and the gateways for its calls. */
export function PbxCoreSection({ form, lookups }: PbxSettingsSectionProps) {
  const { t } = useTranslation()
  const { values, change, getError } = form
  const { pbx, gateways } = lookups
  const companySearch = useCompanySearch(values.company_id)
  const { company } = companySearch
  const senderLabel = t('pbxSettings.fields.smsSenderName.label')
  return (
    <DetailSection title={t('pbxSettings.sections.core.title')}>
      <div className={styles.fields}>
        <TextField form={form} name="name" label={t('pbxSettings.fields.pbxDisplayName.label')} required />
        <CompanyField
          companySearch={companySearch}
          value={values.company_id}
          fallbackName={pbx.company_name}
          error={getError('company_id')}
          onChange={company_id => change({ company_id })}
        />
        <TextField
          form={form}
          name="company_name"
          label={senderLabel}
          help={t('pbxSettings.fields.smsSenderName.helperText', {
            name: values.company_name || senderLabel,
          })}
          required
        />
        {company && company.name !== values.company_name && (
          <div className={styles.copy}>
            <VantriButton
              size="sm"
              variant={ButtonVariant.Default_200}
              onClick={() => change({ company_name: company.name })}
            >
              {t('pbxSettings.fields.smsSenderName.copyFromCompany')}
            </VantriButton>
            {t('pbxSettings.fields.smsSenderName.divergenceHint', { companyName: company.name })}
          </div>
        )}
        {GATEWAYS.map(({ name, label, use }) => (
          <RecordSelectField
            key={name}
            form={form}
            name={name}
            label={t(`pbxSettings.fields.${label}.label`)}
            placeholder={t('pbxSettings.placeholders.selectFromList')}
            options={{
              ...gateways,
              data:
                gateways.data &&
                getProviderGatewayOptions(gateways.data, use, getCurrentGatewayId(pbx, name)),
            }}
            required
          />
        ))}
        <Checkbox checked={values.active} onCheckedChange={active => change({ active })}>
          {t('pbxSettings.fields.active.label')}
        </Checkbox>
      </div>
    </DetailSection>
  )
}

function getCurrentGatewayId(pbx: StaffPbxRecord, name: (typeof GATEWAYS)[number]['name']): number | null {
  return pbx[name] ?? null
}
