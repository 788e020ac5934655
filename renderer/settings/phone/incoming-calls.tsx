import { useTranslation } from 'react-i18next'
import { changeAppSettings, Ringtone, useAppSetting } from '@/core/settings/stored-settings'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'
import { TitledPanel } from './titled-panel'

export function IncomingCallSettings() {
  const { t } = useTranslation()
  const { allowClickToCallIncoming, ringtone, hasCallWaiting } = useAppSetting(settings => settings.webPhone)
  const isAudible = ringtone !== Ringtone.SILENT
  return (
    <TitledPanel id="incoming-calls" title={t('phoneSettings.incomingCalls')}>
      <SettingsToggleCard
        label={t('phoneSettings.showInboundC2CCalls')}
        isChecked={allowClickToCallIncoming}
        onClick={() => changeAppSettings('webPhone', { allowClickToCallIncoming: !allowClickToCallIncoming })}
      />
      <SettingsToggleCard
        label={t('phoneSettings.playRingtone')}
        isChecked={isAudible}
        onClick={() =>
          changeAppSettings('webPhone', { ringtone: isAudible ? Ringtone.SILENT : Ringtone.DEFAULT })
        }
      />
      <SettingsToggleCard
        label={t('phoneSettings.respondWithBusyToSecondCall')}
        isChecked={hasCallWaiting}
        onClick={() => changeAppSettings('webPhone', { hasCallWaiting: !hasCallWaiting })}
      />
    </TitledPanel>
  )
}
