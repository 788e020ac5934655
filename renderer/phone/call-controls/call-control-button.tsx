import type { ParseKeys } from 'i18next'
import { useAtomValue } from 'jotai'
import {
  Grip,
  Merge,
  Mic,
  MicOff,
  Pause,
  PhoneForwarded,
  PhoneOff,
  Plus,
  Split,
  SquareParking,
  Volume2,
} from 'lucide-react'
import type { Ref } from 'react'
import { useTranslation } from 'react-i18next'
import { UNDONE_BY_SECOND_CLICK } from '@/core/page/accidental-clicks'
import { activeCallUuidAtom } from '@/telephony/calls/call-list'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import type { IconComponent } from '@/ui/icons/icon-component'
import { useCallButtonGuard } from '../call-button-guard'
import styles from './call-control-button.module.css'

const APPEARANCES = {
  AUDIO: { textKey: 'callControlButton.audioSettings', icon: Volume2 },
  HOLD: { textKey: 'callControlButton.hold', icon: Pause },
  KEYPAD: { textKey: 'callControlButton.keypad', icon: Grip },
  MUTE: { textKey: 'callControlButton.mute', icon: Mic },
  PARK: { textKey: 'callControlButton.park', icon: SquareParking },
  TRANSFER: { textKey: 'callControlButton.transfer', icon: PhoneForwarded },
  NEW: { textKey: 'callControlButton.newCall', icon: Plus },
  MERGE: { textKey: 'callControlButton.mergeCalls', icon: Merge },
  SPLIT: { textKey: 'callControlButton.splitConference', icon: Split },
  END: { textKey: 'callControlButton.endCall', icon: PhoneOff },
} satisfies Record<string, { textKey: ParseKeys; icon: IconComponent }>
type CallControlType = keyof typeof APPEARANCES

/** Controls that are toggle buttons. */
const TOGGLES: CallControlType[] = ['MUTE', 'HOLD']

interface CallControlButtonProps {
  type: CallControlType
  onClick: () => void
  isActive?: boolean
  disabled?: boolean
  /** Whether the last click is still being processed. */
  isBusy?: boolean
  ariaExpanded?: boolean
  ariaControls?: string | undefined
  ref?: Ref<HTMLButtonElement>
}

/** A round button with a label, shown below a call. */
export function CallControlButton({
  type,
  onClick,
  isActive = false,
  disabled = false,
  isBusy = false,
  ariaExpanded,
  ariaControls,
  ref,
}: CallControlButtonProps) {
  const { t } = useTranslation()
  const { textKey, icon } = APPEARANCES[type]
  // When the current call ends, the same buttons control the next one.
  const buttonGuard = useCallButtonGuard(`${useAtomValue(activeCallUuidAtom)} ${type}`)
  return (
    <div ref={buttonGuard} className={styles.control} data-type={type}>
      <IconButton
        ref={ref}
        actionIcon={type === 'MUTE' && isActive ? MicOff : icon}
        variant={getVariant(type, isActive)}
        ariaLabel={t(textKey)}
        className={styles.button}
        disabled={disabled}
        {...UNDONE_BY_SECOND_CLICK}
        onClick={onClick}
        aria-pressed={TOGGLES.includes(type) ? isActive : undefined}
        aria-busy={isBusy || undefined}
        aria-haspopup={type === 'NEW' ? 'dialog' : undefined}
        aria-expanded={ariaExpanded}
        aria-controls={ariaControls}
      />
      <span aria-hidden>{t(textKey)}</span>
    </div>
  )
}

function getVariant(type: CallControlType, isActive: boolean): IconButtonVariant {
  if (type === 'END') return IconButtonVariant.Destructive_300
  return isActive ? IconButtonVariant.Active_200 : IconButtonVariant.Default_200
}
