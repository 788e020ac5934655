import { type ComponentProps, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { CallAction } from '@/telephony/calls/call-actions'
import type { ParkingLot } from '../../../bridge/shared-variables'
import { Dialpad } from '../dialpad/dialpad'
import { CallAudioSourceSettings } from './call-audio-source-settings'
import styles from './call-control.module.css'
import { CallControlButton } from './call-control-button'
import { CallControlDrawer } from './call-control-drawer'
import { ParkingLotPicker } from './parking-lot-picker'
import { TransferList, type TransferTarget } from './transfer-list'

type AudioDevices = ComponentProps<typeof CallAudioSourceSettings>

/** The props of `CallControl`, the bar with all buttons of the current call. */
export interface CallControlBarProps extends Pick<AudioDevices, 'selectedInput' | 'selectedOutput'> {
  actions: readonly CallAction[]
  isMuted: boolean
  isOnHold: boolean
  isHoldPending: boolean
  isInConference: boolean
  isBelowMaxCallLimit: boolean
  /** Whether at least two calls are connected. */
  canMergeCalls: boolean
  audioInputs: AudioDevices['inputs']
  audioOutputs: AudioDevices['outputs']
  pbxExtensions: readonly TransferTarget[]
  parkingLots: readonly ParkingLot[]
  onMuteClick: () => void
  onHoldClick: () => void
  onParkCall: (targetNumber: string) => void
  onTransferCall: (target: string) => void
  onDialButtonClick: (key: string) => void
  onInputDeviceChange: (deviceId: string) => void
  onOutputDeviceChange: (deviceId: string) => void
  onCallStop: () => void
  onMergeCalls: () => void
  onSplitConference: () => void
  onNewCall: () => void
}

/** The controls that open a panel in the drawer. */
const CALL_CONTROL_PANELS = ['KEYPAD', 'AUDIO', 'PARK', 'TRANSFER'] as const
type Panel = (typeof CALL_CONTROL_PANELS)[number]

/** Shows the buttons of the current call, and the drawer with their panels. */
export function CallControl(call: CallControlBarProps) {
  const { t } = useTranslation()
  const drawerId = useId()
  const opener = useRef<HTMLButtonElement>(null)
  const [panel, setPanel] = useState<Panel>('KEYPAD')
  const [isRequested, setIsRequested] = useState(false)
  const isAllowed = (...actions: CallAction[]) => actions.some(action => call.actions.includes(action))
  const isAvailable = (type: Panel) => type === 'KEYPAD' || type === 'AUDIO' || isAllowed('transfer')
  const isOpen = isRequested && isAvailable(panel)
  const titles: Partial<Record<Panel, string>> = {
    AUDIO: t('callControl.audioSettings.title'),
    PARK: t('callControl.parkCall'),
    TRANSFER: t('callControl.transferCall'),
  }
  return (
    <div className={styles.bar}>
      <CallControlDrawer
        id={drawerId}
        title={titles[panel]}
        openerRef={opener}
        onCancelClick={() => setIsRequested(false)}
        {...{ panel, isOpen }}
      >
        <DrawerPanel {...{ panel, isOpen, call }} />
      </CallControlDrawer>
      <CallControlButton
        type="MUTE"
        isActive={call.isMuted}
        disabled={!isAllowed('mute')}
        onClick={call.onMuteClick}
      />
      <CallControlButton
        type="HOLD"
        isActive={call.isOnHold}
        isBusy={call.isHoldPending}
        disabled={!isAllowed('hold', 'resume', 'switch')}
        onClick={call.onHoldClick}
      />
      {CALL_CONTROL_PANELS.map(type => {
        const isShown = isOpen && panel === type
        return (
          <CallControlButton
            key={type}
            ref={panel === type ? opener : null}
            type={type}
            isActive={isShown}
            disabled={!isAvailable(type)}
            ariaExpanded={isShown}
            ariaControls={drawerId}
            onClick={() => {
              setIsRequested(!isShown)
              setPanel(type)
            }}
          />
        )
      })}
      <OtherCallsButton {...call} />
      <CallControlButton type="END" onClick={call.onCallStop} />
    </div>
  )
}

/** Splits a conference. Otherwise starts another call, or merges the calls once their maximum number is reached. */
function OtherCallsButton(call: CallControlBarProps) {
  if (call.isInConference) return <CallControlButton type="SPLIT" onClick={call.onSplitConference} />
  if (call.isBelowMaxCallLimit) return <CallControlButton type="NEW" onClick={call.onNewCall} />
  return <CallControlButton type="MERGE" disabled={!call.canMergeCalls} onClick={call.onMergeCalls} />
}

interface DrawerPanelProps {
  panel: Panel
  isOpen: boolean
  call: CallControlBarProps
}

function DrawerPanel({ panel, isOpen, call }: DrawerPanelProps) {
  switch (panel) {
    case 'KEYPAD':
      // A hidden keypad would still handle key presses.
      return (
        isOpen && (
          <Dialpad size="sm" className={styles.keypad} onButtonClick={call.onDialButtonClick} isInCall />
        )
      )
    case 'AUDIO':
      return (
        <CallAudioSourceSettings
          inputs={call.audioInputs}
          selectedInput={call.selectedInput}
          onInputDeviceChange={call.onInputDeviceChange}
          outputs={call.audioOutputs}
          selectedOutput={call.selectedOutput}
          onOutputDeviceChange={call.onOutputDeviceChange}
        />
      )
    case 'PARK':
      return <ParkingLotPicker parkingLots={call.parkingLots} onParkCall={call.onParkCall} />
    case 'TRANSFER':
      return <TransferList extensions={call.pbxExtensions} onTransfer={call.onTransferCall} />
  }
}
