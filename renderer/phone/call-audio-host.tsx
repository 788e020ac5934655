import { useAtomValue } from 'jotai'
import { useMemo } from 'react'
import { callListAtom } from '@/telephony/calls/call-list'
import { useSipHandler } from '@/telephony/phone/use-sip-handler'
import { useCallAnnouncements } from './announcements/use-call-announcements'
import { IncomingCallModal } from './incoming/incoming-call-modal'
import { useIsCallShown } from './shown-calls'

/** The one element of the window that plays the calls. */
const CALL_AUDIO_ELEMENT_ID = 'callAudio'

/** The softphone of the main window, with everything that must happen whatever page is open. Mounted once. */
export function CallAudioHost() {
  useSipHandler(CALL_AUDIO_ELEMENT_ID)
  return (
    <>
      <CallAnnouncements />
      {/* biome-ignore lint/a11y/useMediaCaption: nobody could write down a call beforehand */}
      <audio id={CALL_AUDIO_ELEMENT_ID} autoPlay />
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
