import { useTranslation } from 'react-i18next'
import type { SystemSettings } from '@/core/service/system-settings'
import { DetailSection } from '@/ui/card/detail-section'
import { SwitchField } from '@/ui/fields/form-fields'
import { type RecordFormState, useRecordForm } from '@/ui/fields/record-form'
import { useSaveSystemSettings } from './save-settings'
import { type CommonSettingsTabProps, SettingsTabLayout } from './settings-tab-layout'
import styles from './system-settings.module.css'

type RecordingValues = Pick<
  SystemSettings,
  'enable_inbound_recording' | 'enable_outbound_recording' | 'enable_internal_recording'
>

export function useRecordingSettingsForm(pbxId: number, settings: SystemSettings) {
  const save = useSaveSystemSettings(pbxId)
  return useRecordForm<RecordingValues>({
    saved: toValues(settings),
    save: (_values, changes) => save(changes),
  })
}

function toValues(settings: SystemSettings): RecordingValues {
  const { enable_inbound_recording, enable_outbound_recording, enable_internal_recording } = settings
  return { enable_inbound_recording, enable_outbound_recording, enable_internal_recording }
}

/** Selects which calls are recorded. */
export function RecordingSettingsTab({
  form,
  ...tabState
}: CommonSettingsTabProps & { form: RecordFormState<RecordingValues> }) {
  const { t } = useTranslation()
  return (
    <SettingsTabLayout {...tabState} name="recording" form={form} onSubmit={form.submit}>
      <DetailSection title={t('systemSettings.recording.title')}>
        <div className={styles.fields}>
          <SwitchField
            form={form}
            name="enable_inbound_recording"
            label={t('systemSettings.recording.enableInbound')}
          />
          <SwitchField
            form={form}
            name="enable_outbound_recording"
            label={t('systemSettings.recording.enableOutbound')}
          />
          <SwitchField
            form={form}
            name="enable_internal_recording"
            label={t('systemSettings.recording.enableInternal')}
          />
        </div>
      </DetailSection>
    </SettingsTabLayout>
  )
}
