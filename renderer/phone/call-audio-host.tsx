import { useAtomValue } from 'jotai'
import { useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { checkSoundPermission, isSoundBlockedAtom, preloadSound } from '@/core/page/short-sounds'
import { callListAtom } from '@/telephony/calls/call-list'
import { useSipHandler } from '@/telephony/phone/use-sip-handler'
import CALL_WAITING_RINGTONE_URL from '../../assets/incoming-call-waiting-ringtone.mp3'
import RINGBACK_TONE_URL from '../../assets/ringbacktone.wav'
import { useCallAnnouncements } from './announcements/use-call-announcements'
import styles from './call-audio-host.module.css'
import { joinHeadset } from './headset/headset'
import { IncomingCallModal } from './incoming/incoming-call-modal'
import { useIsCallShown } from './shown-calls'

/** The one element of the window that plays the calls. */
const CALL_AUDIO_ELEMENT_ID = 'callAudio'

/** The softphone of the main window, with everything that must happen whatever page is open. Mounted once. */
export function CallAudioHost() {
  useSipHandler(CALL_AUDIO_ELEMENT_ID)
  useEffect(joinHeadset, [])
  useEffect(() => {
    for (const url of [CALL_WAITING_RINGTONE_URL, RINGBACK_TONE_URL]) preloadSound(url)
    void checkSoundPermission()
  }, [])
  return (
    <>
      <CallAnnouncements />
      {/* biome-ignore lint/a11y/useMediaCaption: nobody could write down a call beforehand */}
      <audio id={CALL_AUDIO_ELEMENT_ID} autoPlay />
      {/* Chromium loads no sound in a background tab that has never played any: calls would come in silence. */}
      <audio src={CALL_WAITING_RINGTONE_URL} muted autoPlay />
      <SoundNotice />
      <IncomingCallModal />
    </>
  )
}

/** Lets every press through, since any of them is what it asks for. */
function SoundNotice() {
  const { t } = useTranslation()
  const isBlocked = useAtomValue(isSoundBlockedAtom)
  return (
    <p role="status" className={isBlocked ? styles.soundNotice : 'visually-hidden'}>
      {isBlocked && t('webPhone.allowSound')}
    </p>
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
