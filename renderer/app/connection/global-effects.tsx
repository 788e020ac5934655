import { useEffect } from 'react'
import { setShellMessageListener } from '@/core/desktop/shell-link'
import { preloadNotificationSound } from '@/core/notifications/notifications'
import { unlockSoundsOnUserInput } from '@/core/page/short-sounds'
import { getShellBridge } from '@/core/platform/platform'
import { watchOwnLines } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { switchSettingsToUser, useAppSetting } from '@/core/settings/stored-settings'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { useDeskPhoneAndPopupSync } from '@/telephony/phone/use-desk-phone-and-popup-sync'
import { useWebSocketConnectionHistory } from '@/telephony/realtime/connection-history'
import { realtimeDeskPhoneEventStream } from '@/telephony/realtime/desk-phone-events'
import { useHeartbeatLiveness } from '@/telephony/realtime/heartbeat-liveness'
import { useConnectivityAlert } from '@/telephony/realtime/use-connectivity-alert'
import { useForwardShellLog } from './shell-log'

/**
 * Keeps a signed-in page connected to the service, and its calls up to date. Also prepares sounds, positions the popup
 * and copies the shell's log. Renders nothing.
 */
export function GlobalEffects() {
  useHeartbeatLiveness()
  useWebSocketConnectionHistory()
  useConnectivityAlert({ playConnectionChangeSound: false })
  useDeskPhoneAndPopupSync(realtimeDeskPhoneEventStream)
  useForwardShellLog()
  const pbxId = useUserSession(session => session.pbxId)
  useEffect(() => (pbxId === undefined ? undefined : watchOwnLines(getApiFamilies(), pbxId)), [pbxId])
  const userId = useUserSession(session => session.sessionUser?.id)
  useEffect(() => {
    // Older versions stored the settings without a user. The user who is signed in after the update keeps them.
    if (userId !== undefined) switchSettingsToUser(String(userId))
  }, [userId])
  const popupPosition = useAppSetting(settings => settings.popup.position)
  // The user who signs in may have selected another position than the last one.
  useEffect(() => getShellBridge()?.send('set-popup-position', popupPosition), [popupPosition])
  useEffect(unlockSoundsOnUserInput, [])
  useEffect(preloadNotificationSound, [])
  // Unlike other messages of the popup, this one also matters to users without a softphone.
  useEffect(() => setShellMessageListener('popup-dismiss-call', phoneActions.dismissCall), [])
  return null
}
