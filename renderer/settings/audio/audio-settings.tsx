import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { revealAudioDeviceNames } from '@/telephony/audio/microphone'
import { useAudioSettings } from '@/telephony/audio/use-audio-settings'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { Field } from '@/ui/fields/field'
import { Dropdown } from '@/ui/select/dropdown'

export function AudioSettings() {
  const { t } = useTranslation()
  const { permission, input, output } = useAudioSettings()
  const isUnnamed = input.devices.length > 0 && input.devices.every(({ deviceId }) => !deviceId)
  useEffect(() => {
    if (permission === 'granted' && isUnnamed) void revealAudioDeviceNames()
  }, [permission, isUnnamed])
  return (
    <SettingsPageBody title={t('baseSettings.audio')}>
      <SettingsPanel>
        {permission === 'granted' ? (
          <>
            <DeviceSelect label={t('audioSettings.selectSoundOutputSource')} {...output} />
            <DeviceSelect label={t('audioSettings.selectInputSource')} {...input} />
          </>
        ) : (
          <p>{t('audioSettings.toSelectAudioDevices')}</p>
        )}
      </SettingsPanel>
    </SettingsPageBody>
  )
}

type Devices = ReturnType<typeof useAudioSettings>['input']

function DeviceSelect({
  label,
  devices,
  preference: [selectedId, setSelectedId],
}: Devices & { label: string }) {
  const { t } = useTranslation()
  return (
    <Field.Root>
      <Field.Label>{label}</Field.Label>
      <Dropdown
        items={devices.map(device => ({ value: device.deviceId, content: device.label }))}
        selectedValue={selectedId}
        onSelect={setSelectedId}
        placeholder={t('statusPanel.deviceNone')}
      />
    </Field.Root>
  )
}
