import { useTranslation } from 'react-i18next'
import { getTimeZoneOptions } from '@/core/formats/time-zones'
import type { Device } from '@/core/service/devices'
import { CollapsibleSection } from '@/ui/card/collapsible-section'
import { SelectField, TextField } from '@/ui/fields/form-fields'
import styles from './device-form.module.css'
import {
  formatFullNameAndUsername,
  formatPhoneLine,
  getAssignableUsers,
  getSelectableLinesOfUser,
} from './device-owner-rules'
import type { DeviceFormState } from './use-device-form'
import { YES_NO_MENU_ITEMS } from './yes-or-no'

const FIELDS = ['assigned_user', 'corporate_directory', 'primary_extension', 'station_label'] as const

interface DisplaySectionProps {
  form: DeviceFormState
  device: Device | undefined
}

/** The user and the line of the phone, and what its display shows. */
export function DeviceUserAndDisplaySection({ form, device }: DisplaySectionProps) {
  const { t } = useTranslation()
  const { values, options, disabled } = form
  const field = { form, disabled }
  const ownerField = { form: { ...form, change: form.changeOwner }, disabled }
  const loading = t('devices.common.loading')
  const none = { value: '' as const, content: t('devices.common.none') }
  const linesOfUser = getSelectableLinesOfUser(options.lines, values.assigned_user)
  const storedLine =
    options.lines?.find(({ id }) => id === device?.primary_extension?.id) ?? device?.primary_extension
  const isStoredLineMissing = storedLine && !linesOfUser.some(({ id }) => id === storedLine.id)
  const lines = [...linesOfUser, ...(isStoredLineMissing ? [storedLine] : [])].toSorted(
    (one, other) => Number.parseInt(one.number, 10) - Number.parseInt(other.number, 10),
  )
  // Without a user there are no lines to select, but the phone may still have one.
  const currentLine = options.lines?.find(({ id }) => id === values.primary_extension)
  return (
    <CollapsibleSection
      title={t('devices.form.displaySettings')}
      hasError={FIELDS.some(name => form.getError(name) !== undefined)}
    >
      <div className={styles.fields}>
        <SelectField
          {...ownerField}
          name="assigned_user"
          label={t('devices.form.assignedUser')}
          required
          placeholder={device?.assigned_user?.full_name ?? loading}
          items={
            // The line depends on the user, so both lists are needed.
            options.users && options.lines
              ? [
                  none,
                  ...getAssignableUsers(options, device?.assigned_user?.id).map(user => ({
                    value: user.id,
                    content: formatFullNameAndUsername(user),
                  })),
                ]
              : []
          }
        />
        <SelectField
          {...field}
          name="corporate_directory"
          label={t('devices.form.directory')}
          required={options.isNewDevice}
          placeholder={options.directories ? t('devices.form.selectDirectory') : loading}
          items={(options.directories ?? []).map(({ id, name }) => ({ value: id, content: name }))}
        />
        <SelectField
          {...ownerField}
          name="primary_extension"
          label={t('devices.form.primaryLineExtension')}
          placeholder={
            options.lines
              ? currentLine && formatPhoneLine(currentLine)
              : (device?.primary_extension?.number ?? loading)
          }
          items={
            options.lines
              ? [none, ...lines.map(line => ({ value: line.id, content: formatPhoneLine(line) }))]
              : []
          }
        />
        <SelectField
          {...field}
          name="time_zone"
          label={t('devices.form.timeZone')}
          items={getTimeZoneOptions(values.time_zone)}
        />
        <TextField
          {...field}
          name="station_label"
          label={t('devices.form.stationName')}
          required
          placeholder={t('devices.form.stationNamePlaceholder')}
        />
        <SelectField
          {...field}
          name="dst_enable"
          label={t('devices.form.enableDaylightSavings')}
          items={YES_NO_MENU_ITEMS}
        />
      </div>
    </CollapsibleSection>
  )
}
