import { useTranslation } from 'react-i18next'
import { CollapsibleSection } from '@/ui/card/collapsible-section'
import { LOADED_QUERY_STATE } from '@/ui/fields/deleted-option'
import { includeStoredOption } from '@/ui/fields/include-stored-option'
import { RecordSelectField } from '@/ui/fields/record-field'
import { PBX_LIMIT_RANGES } from '../check-settings'
import styles from '../pbx-settings.module.css'
import { PBX_INDUSTRY_OPTIONS, PBX_PRACTICE_SOFTWARE_OPTIONS } from '../settings-options'
import { BoundedIntegerField } from './bounded-field'
import type { PbxSettingsSectionProps } from './core-section'
import { RequiredSectionTitle } from './required-title'

const FIELDS = ['server_group_id', ...PBX_LIMIT_RANGES.map(({ name }) => name), 'industry_type'] as const

/** The server group, the limits and the industry of the PBX. */
export function PbxAdvancedSection({ form, lookups }: PbxSettingsSectionProps) {
  const { t } = useTranslation()
  const { pbx, serverGroups } = lookups
  return (
    <CollapsibleSection
      title={<RequiredSectionTitle>{t('pbxSettings.sections.advanced.title')}</RequiredSectionTitle>}
      isInitiallyOpen={false}
      hasError={FIELDS.some(name => form.getError(name) !== undefined)}
    >
      <div className={styles.fields}>
        <RecordSelectField
          form={form}
          name="server_group_id"
          label={t('pbxSettings.fields.serverGroup.label')}
          placeholder={t('pbxSettings.placeholders.selectServerGroup')}
          options={{
            ...serverGroups,
            data:
              serverGroups.data &&
              includeStoredOption(
                serverGroups.data.map(({ id, name }) => ({ id, label: name })),
                pbx.server_group_id,
              ),
          }}
          required
        />
        {PBX_LIMIT_RANGES.map(({ name, min, max }) => (
          <BoundedIntegerField
            key={name}
            form={form}
            name={name}
            label={t(`pbxSettings.fields.advanced.${name}`)}
            min={min}
            max={max}
          />
        ))}
        <RecordSelectField
          form={form}
          name="industry_type"
          label={t('pbxSettings.fields.industry.label')}
          placeholder={t('pbxSettings.placeholders.selectFromList')}
          options={{
            ...LOADED_QUERY_STATE,
            data: includeStoredOption(PBX_INDUSTRY_OPTIONS, pbx.industry_type),
          }}
          required
        />
        <RecordSelectField
          form={form}
          name="ehr_type"
          label={t('pbxSettings.fields.ehr.label')}
          help={t('pbxSettings.fields.ehr.helperText')}
          noneLabel={t('pbxSettings.common.select')}
          options={{
            ...LOADED_QUERY_STATE,
            data: includeStoredOption(PBX_PRACTICE_SOFTWARE_OPTIONS, pbx.ehr_type),
          }}
        />
      </div>
    </CollapsibleSection>
  )
}
