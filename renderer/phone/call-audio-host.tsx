import { useSipHandler } from '@/telephony/phone/use-sip-handler'

/** The one element of the window that plays the calls. */
const CALL_AUDIO_ELEMENT_ID = 'callAudio'

/** The softphone of the main window, with everything that must happen whatever page is open. Mounted once. */
export function CallAudioHost() {
  useSipHandler(CALL_AUDIO_ELEMENT_ID)
  return (
    // biome-ignore lint/a11y/useMediaCaption: nobody could write down a call beforehand
    <audio id={CALL_AUDIO_ELEMENT_ID} autoPlay />
  )
}
