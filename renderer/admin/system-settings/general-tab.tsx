import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { INITIAL_TIME_ZONES, toIanaTimeZone } from '@/core/formats/time-zones'
import { timeZonesQuery } from '@/core/records/time-zones'
import type { SystemSettings } from '@/core/service/system-settings'
import { DetailSection } from '@/ui/card/detail-section'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { LOADED_QUERY_STATE } from '@/ui/fields/deleted-option'
import { SelectField, SwitchField, TextField } from '@/ui/fields/form-fields'
import { includeStoredOption } from '@/ui/fields/include-stored-option'
import { RecordSelectField } from '@/ui/fields/record-field'
import { type RecordFormState, useRecordForm } from '@/ui/fields/record-form'
import { LONG_PARK_TIMEOUT, normalizeParkTimeout } from './park-timeout'
import { useSaveSystemSettings } from './save-settings'
import { type CommonSettingsTabProps, SettingsTabLayout } from './settings-tab-layout'
import styles from './system-settings.module.css'

const EXTENSION_DIGITS = [3, 4, 5].map(value => ({ value, content: String(value) }))

interface GeneralValues {
  /** An IANA time zone, or an unknown name that was stored earlier. */
  default_time_zone: string | null
  call_park_timeout: string
  extension_digits: number
  enable_intercom: boolean
}

export function useGeneralSettingsForm(pbxId: number, settings: SystemSettings) {
  const save = useSaveSystemSettings(pbxId)
  return useRecordForm<GeneralValues>({
    saved: toValues(settings),
    save: (_values, { call_park_timeout: timeout, ...changes }) =>
      save({
        ...changes,
        ...(timeout !== undefined && { call_park_timeout: String(normalizeParkTimeout(timeout)) }),
      }),
  })
}

function toValues(settings: SystemSettings): GeneralValues {
  const { default_time_zone, call_park_timeout, extension_digits, enable_intercom } = settings
  const zone = default_time_zone?.trim() || null
  return {
    default_time_zone: zone && (toIanaTimeZone(zone) ?? zone),
    call_park_timeout: String(call_park_timeout ?? ''),
    extension_digits,
    enable_intercom,
  }
}

interface GeneralSettingsTabProps extends CommonSettingsTabProps {
  form: RecordFormState<GeneralValues>
  settings: SystemSettings
}

export function GeneralSettingsTab({ form, settings, ...tabState }: GeneralSettingsTabProps) {
  const { t } = useTranslation()
  const { data: zones = INITIAL_TIME_ZONES } = useQuery(timeZonesQuery())
  const options = zones.map(zone => ({
    id: zone.iana_time_zone,
    label: zone.label,
    searchText: zone.iana_time_zone,
  }))
  const submit = () => {
    const seconds = normalizeParkTimeout(form.values.call_park_timeout)
    if (seconds <= LONG_PARK_TIMEOUT) return void form.submit()
    openConfirmationDialog({
      getTexts: t => ({
        title: t('pbxSettings.callParkConfirm.title'),
        message: t('systemSettings.general.callParkWarning', { minutes: Math.round(seconds / 60) }),
        confirmText: t('pbxSettings.callParkConfirm.confirm'),
        cancelText: t('pbxLocations.form.cancel'),
      }),
      onConfirm: () => void form.submit(),
    })
  }
  return (
    <SettingsTabLayout {...tabState} name="general" form={form} onSubmit={submit}>
      <DetailSection title={t('systemSettings.general.title')}>
        <div className={styles.fields}>
          <RecordSelectField
            form={form}
            name="default_time_zone"
            label={t('systemSettings.general.defaultTimeZone')}
            placeholder={t('systemSettings.general.searchTimezone')}
            emptyMessage={t('systemSettings.general.noTimezonesFound')}
            options={{
              ...LOADED_QUERY_STATE,
              data: includeStoredOption(options, toValues(settings).default_time_zone),
            }}
          />
          <TextField
            form={form}
            name="call_park_timeout"
            label={t('systemSettings.general.callParkTimeout')}
            help={t('systemSettings.general.callParkTimeoutHelp')}
            inputMode="numeric"
          />
        </div>
      </DetailSection>
      <DetailSection title={t('systemSettings.general.extensionsTitle')}>
        <div className={styles.fields}>
          <SelectField
            form={form}
            name="extension_digits"
            label={t('systemSettings.general.extensionDigits')}
            items={EXTENSION_DIGITS}
          />
          <SwitchField
            form={form}
            name="enable_intercom"
            label={t('systemSettings.general.enableIntercom')}
          />
        </div>
      </DetailSection>
    </SettingsTabLayout>
  )
}
