import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { isInactiveExtension } from '@/core/records/extensions'
import { allLocationsQuery } from '@/core/records/locations'
import { StatusBadge } from '@/ui/badge/status-badge'
import { DetailSection } from '@/ui/card/detail-section'
import { type FormBinding, SelectField, TextField } from '@/ui/fields/form-fields'
import { RecordSelectField } from '@/ui/fields/record-field'
import styles from '../extension-forms.module.css'
import { assignableUserProfilesQuery } from './line-queries'
import type { LineExtensionDetails, LineFormValues } from './line-values'

interface MainSectionProps {
  form: FormBinding<LineFormValues>
  pbxId: number
  line: LineExtensionDetails | undefined
  isStaff: boolean
  shouldFocusName: boolean
}

/** The location, the user, the name and the number of a line, and whether it only forwards calls. */
export function LineMainSection({ form, pbxId, line, isStaff, shouldFocusName }: MainSectionProps) {
  const { t } = useTranslation()
  const locations = useQuery(allLocationsQuery(pbxId))
  const profiles = useQuery(assignableUserProfilesQuery(pbxId))
  const profileOptions = profiles.data && getProfileOptions(profiles.data, line)
  const { assigned_voip_profile_id: profileId, name, outbound_extension: isOutDial } = form.values
  const nameLineAfterUser = (userName: string) => {
    const previousUserName = profileOptions?.find(({ id }) => id === profileId)?.label
    // Any other name, such as "Front desk", was entered in this form.
    if ([line?.name ?? '', previousUserName].includes(name)) form.change({ name: userName })
  }
  return (
    <DetailSection
      title={
        <>
          {t(line ? 'extensions.edit.line.title' : 'extensions.edit.line.addTitle')}
          {/* Staff see the state above the form. */}
          {line && !isStaff && isInactiveExtension(line) && (
            <StatusBadge
              status="inactive"
              config={{ inactive: { label: t('extensions.row.inactive'), colorPalette: 'gray' } }}
            />
          )}
        </>
      }
    >
      <div className={styles.fields}>
        <RecordSelectField
          form={form}
          name="location_id"
          label={t('extensions.columns.location')}
          placeholder={t('extensions.edit.line.selectLocation')}
          options={{
            ...locations,
            data: locations.data?.results.map(({ id, name }) => ({ id, label: name })),
          }}
          selectedLabel={line?.location?.name}
          required
        />
        <RecordSelectField
          form={form}
          name="assigned_voip_profile_id"
          label={t('extensions.columns.assignedProfile')}
          placeholder={profiles.isLoading ? t('extensions.edit.line.loadingProfiles') : ''}
          options={{ ...profiles, data: profileOptions }}
          selectedLabel={line?.assigned_profile?.name}
          required
          onSelect={({ label }) => nameLineAfterUser(label)}
        />
        <TextField
          form={form}
          name="name"
          label={t('extensions.columns.name')}
          required
          autoFocus={shouldFocusName}
        />
        <TextField
          form={form}
          name="number"
          label={t('extensions.columns.number')}
          placeholder={t('extensions.edit.extensionNumberPlaceholder')}
          inputMode="numeric"
          required
        />
        <SelectField
          form={form}
          name="outbound_extension"
          label={t('extensions.edit.line.outDialExtension')}
          items={[
            { value: false, content: t('extensions.edit.no') },
            { value: true, content: t('extensions.edit.yes') },
          ]}
          help={t(`extensions.edit.line.${isOutDial ? 'outDialEnabledHint' : 'outDialDisabledHint'}`)}
        />
        {isOutDial && (
          <TextField
            form={form}
            name="forwarding_number"
            label={t('extensions.edit.line.forwardingNumber')}
            inputMode="tel"
            required
          />
        )}
      </div>
      <div className={styles.explanation}>
        <p>{t('extensions.edit.line.outDialHelpNo')}</p>
        <p>{t('extensions.edit.line.outDialHelpYes')}</p>
        <p>
          <strong>{t('extensions.edit.line.outDialHelpBeAware')}</strong>{' '}
          {t('extensions.edit.line.outDialHelpWarningOne')} {t('extensions.edit.line.outDialHelpWarningTwo')}
        </p>
      </div>
    </DetailSection>
  )
}

/**
 * Returns the users that a line can be assigned to, as options. If the line's own user or bot is missing in the list,
 * it comes first.
 */
function getProfileOptions(
  profiles: readonly { id: number; full_name: string }[],
  line: LineExtensionDetails | undefined,
) {
  const options = profiles.map(({ id, full_name: label }) => ({ id, label }))
  const assignedProfile = line?.assigned_profile
  return assignedProfile && !options.some(({ id }) => id === assignedProfile.id)
    ? [{ id: assignedProfile.id, label: assignedProfile.name }, ...options]
    : options
}
