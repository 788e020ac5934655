import { useTranslation } from 'react-i18next'
import styles from './call-audio-source-settings.module.css'

type AudioDevice = Pick<MediaDeviceInfo, 'deviceId' | 'label'>

interface CallAudioSourceSettingsProps {
  inputs: readonly AudioDevice[]
  selectedInput: string
  onInputDeviceChange: (deviceId: string) => void
  outputs: readonly AudioDevice[]
  selectedOutput: string
  onOutputDeviceChange: (deviceId: string) => void
}

/** Selects the speakers and the microphone of the call. */
export function CallAudioSourceSettings({
  inputs,
  selectedInput,
  onInputDeviceChange,
  outputs,
  selectedOutput,
  onOutputDeviceChange,
}: CallAudioSourceSettingsProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.settings}>
      <DeviceSelect
        title={t('callControl.audioSettings.outputSource')}
        devices={outputs}
        selected={selectedOutput}
        onChange={onOutputDeviceChange}
      />
      <DeviceSelect
        title={t('callControl.audioSettings.inputSource')}
        devices={inputs}
        selected={selectedInput}
        onChange={onInputDeviceChange}
      />
    </div>
  )
}

interface DeviceSelectProps {
  title: string
  devices: readonly AudioDevice[]
  selected: string
  onChange: (deviceId: string) => void
}

function DeviceSelect({ title, devices, selected, onChange }: DeviceSelectProps) {
  if (devices.length === 0) return null
  return (
    <label className={styles.device}>
      {title}
      <select className={styles.select} value={selected} onChange={event => onChange(event.target.value)}>
        {devices.map(({ deviceId, label }) => (
          <option key={deviceId} value={deviceId}>
            {label}
          </option>
        ))}
      </select>
    </label>
  )
}
