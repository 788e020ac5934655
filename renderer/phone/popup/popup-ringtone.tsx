import { CallStatus } from '@/core/settings/call-status'
import { Ringtone, useAppSetting } from '@/core/settings/stored-settings'
import CallPopupRingtoneUrl from '../../../assets/trimmed-ringtone.mp3'
import type { PhoneCall } from '../../../bridge/calls'
import { SoundWhileMounted } from '../sound-while-mounted'

interface PopupRingtoneProps {
  /** The calls that the popup shows. */
  calls: readonly PhoneCall[]
  /** Whether the user is talking, perhaps on a call that the popup doesn't show. */
  isTalking: boolean
}

/** Plays the ringtone while a call is ringing. It plays only once while the user is talking on another call. */
export function PopupRingtone({ calls, isTalking }: PopupRingtoneProps) {
  const isSilent = useAppSetting(settings => settings.webPhone.ringtone === Ringtone.SILENT)
  const isRinging = calls.some(call => call.status === CallStatus.RINGING)
  if (isSilent || !isRinging) return null
  return <SoundWhileMounted id="incoming-call-tone" url={CallPopupRingtoneUrl} isLooping={!isTalking} />
}
