import { CallStatus } from '@/core/settings/call-status'
import { Ringtone, useAppSetting } from '@/core/settings/stored-settings'
import CallPopupRingtoneUrl from '../../../assets/trimmed-ringtone.mp3'
import type { PhoneCall } from '../../../bridge/calls'
import { SoundWhileMounted } from '../sound-while-mounted'

/** Plays the ringtone while a call is ringing. It plays only once while the user is talking on another call. */
export function PopupRingtone({ calls }: { calls: PhoneCall[] }) {
  const isSilent = useAppSetting(settings => settings.webPhone.ringtone === Ringtone.SILENT)
  const isTalking = calls.some(call => call.status === CallStatus.CONNECTED && !call.isOnHold)
  const isRinging = calls.some(call => call.status === CallStatus.RINGING)
  if (isSilent || !isRinging) return null
  return <SoundWhileMounted id="incoming-call-tone" url={CallPopupRingtoneUrl} isLooping={!isTalking} />
}
