import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useFocusAfterChange } from '@/core/keyboard/focus-after-change'
import { DEFAULT_AUDIO_DEVICE_ID } from '@/telephony/audio/audio-devices'
import { revealAudioDeviceNames } from '@/telephony/audio/microphone'
import { useAudioSettings } from '@/telephony/audio/use-audio-settings'
import { TextButton } from '@/ui/button/text-button'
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
  const [hasAsked, setHasAsked] = useState(false)
  // Some browsers always report `prompt`. The names of the devices then show that the user has granted the permission.
  const isNamed = input.devices.some(({ deviceId, label }) => deviceId !== DEFAULT_AUDIO_DEVICE_ID && label)
  const canSelect = permission === 'granted' || (permission === 'prompt' && hasAsked && isNamed)
  const panel = useRef<HTMLDivElement>(null)
  useFocusAfterChange(panel, canSelect)
  const requestPermission = async () => {
    await revealAudioDeviceNames()
    setHasAsked(true)
  }
  const request = t('audioSettings.toSelectAudioDevices')
  return (
    <SettingsPageBody title={t('baseSettings.audio')}>
      <SettingsPanel ref={panel}>
        {canSelect ? (
          <>
            <DeviceSelect label={t('audioSettings.selectSoundOutputSource')} {...output} />
            <DeviceSelect label={t('audioSettings.selectInputSource')} {...input} />
          </>
        ) : (
          <p>
            {permission === 'prompt' ? (
              <TextButton onLinkClick={requestPermission}>{request}</TextButton>
            ) : (
              request
            )}
          </p>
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
