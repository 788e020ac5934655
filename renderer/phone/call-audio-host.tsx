import { useAtomValue } from 'jotai'
import { useEffect, useMemo } from 'react'
import { callListAtom } from '@/telephony/calls/call-list'
import { useSipHandler } from '@/telephony/phone/use-sip-handler'
import CALL_WAITING_RINGTONE_URL from '../../assets/incoming-call-waiting-ringtone.mp3'
import { useCallAnnouncements } from './announcements/use-call-announcements'
import { joinHeadset } from './headset/headset'
import { IncomingCallModal } from './incoming/incoming-call-modal'
import { useIsCallShown } from './shown-calls'

/** The one element of the window that plays the calls. */
const CALL_AUDIO_ELEMENT_ID = 'callAudio'

/** The softphone of the main window, with everything that must happen whatever page is open. Mounted once. */
export function CallAudioHost() {
  useSipHandler(CALL_AUDIO_ELEMENT_ID)
  useEffect(joinHeadset, [])
  return (
    <>
      <CallAnnouncements />
      {/* biome-ignore lint/a11y/useMediaCaption: nobody could write down a call beforehand */}
      <audio id={CALL_AUDIO_ELEMENT_ID} autoPlay />
      {/* Chromium loads no sound in a background tab that has never played any: calls would come in silence. */}
      <audio src={CALL_WAITING_RINGTONE_URL} muted autoPlay />
      <IncomingCallModal />
    </>
  )
}

function CallAnnouncements() {
  const callList = useAtomValue(callListAtom)
  const isCallShown = useIsCallShown()
  useCallAnnouncements(
    useMemo(() => [...callList.values()], [callList]),
    { isCallShown },
  )
  return null
}
