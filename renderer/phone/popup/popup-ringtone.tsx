import { CallStatus } from '@/core/settings/call-status'
import { Ringtone, useAppSetting } from '@/core/settings/stored-settings'
import CallPopupRingtoneUrl from '../../../assets/trimmed-ringtone.mp3'
import type { PhoneCall } from '../../../bridge/calls'

/** Rings until the last of these calls is answered; once only for somebody who is talking to another caller. */
export function PopupRingtone({ calls }: { calls: PhoneCall[] }) {
  const isSilent = useAppSetting(settings => settings.webPhone.ringtone === Ringtone.SILENT)
  const isTalking = calls.some(call => call.status === CallStatus.CONNECTED && !call.isOnHold)
  const isRinging = calls.some(call => call.status === CallStatus.RINGING)
  if (isSilent || !isRinging) return null
  return (
    // biome-ignore lint/a11y/useMediaCaption: a ringing phone says nothing
    <audio
      key={String(isTalking)}
      id="incoming-call-tone"
      src={CallPopupRingtoneUrl}
      loop={!isTalking}
      autoPlay
    />
  )
}
