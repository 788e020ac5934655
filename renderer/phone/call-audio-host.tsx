import { useAtomValue } from 'jotai'
import { useEffect, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { isSoundBlockedAtom, preloadSound, updateSoundBlockedState } from '@/core/page/short-sounds'
import { callListAtom } from '@/telephony/calls/call-list'
import { useSipHandler } from '@/telephony/phone/use-sip-handler'
import CALL_WAITING_RINGTONE_URL from '../../assets/incoming-call-waiting-ringtone.mp3'
import RINGBACK_TONE_URL from '../../assets/ringbacktone.wav'
import { useCallAnnouncements } from './announcements/use-call-announcements'
import styles from './call-audio-host.module.css'
import { connectHeadset } from './headset/headset'
import { IncomingCallModal } from './incoming/incoming-call-modal'
import { useMainWindowCallPredicate } from './use-main-window-call-predicate'

/** ID of the audio element that plays all calls of this window. */
const CALL_AUDIO_ELEMENT_ID = 'callAudio'

/** Runs the softphone of the main window, independently of the open page. Must be mounted only once. */
export function CallAudioHost() {
  useSipHandler(CALL_AUDIO_ELEMENT_ID)
  useEffect(connectHeadset, [])
  useEffect(() => {
    for (const url of [CALL_WAITING_RINGTONE_URL, RINGBACK_TONE_URL]) preloadSound(url)
    void updateSoundBlockedState()
  }, [])
  return (
    <>
      <CallAnnouncements />
      {/* biome-ignore lint/a11y/useMediaCaption: live calls have no captions */}
      <audio id={CALL_AUDIO_ELEMENT_ID} autoPlay />
      {/* Chromium doesn't load sounds in a background tab that has never played one, so incoming calls would be
          silent. */}
      <audio src={CALL_WAITING_RINGTONE_URL} muted autoPlay />
      <SoundNotice />
      <IncomingCallModal />
    </>
  )
}

/** Asks for a click, which allows the browser to play sounds. The notice doesn't block clicks on the page. */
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
  const isCallShown = useMainWindowCallPredicate()
  useCallAnnouncements(
    useMemo(() => [...callList.values()], [callList]),
    { isCallShown },
  )
  return null
}
