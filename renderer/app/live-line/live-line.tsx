import { useEffect } from 'react'
import { hearShell } from '@/core/desktop/shell-link'
import { preloadNotificationSound } from '@/core/notifications/notifications'
import { unlockSoundsByPress } from '@/core/page/short-sounds'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { useDeskPhones } from '@/telephony/phone/use-desk-phones'
import { useWebSocketConnectionHistory } from '@/telephony/realtime/connection-history'
import { realtimeDeskPhoneFrames } from '@/telephony/realtime/desk-phone-line'
import { useHeartbeatLiveness } from '@/telephony/realtime/heartbeat-liveness'
import { useConnectivityAlert } from '@/telephony/realtime/use-connectivity-alert'
import { useShellLog } from './shell-log'

/** Draws nothing: keeps a signed-in page connected, and what others want to know of its connection. */
export function LiveLine() {
  useHeartbeatLiveness()
  useWebSocketConnectionHistory()
  useConnectivityAlert({ playConnectionChangeSound: false })
  useDeskPhones(realtimeDeskPhoneFrames)
  useShellLog()
  useEffect(unlockSoundsByPress, [])
  useEffect(preloadNotificationSound, [])
  // Unlike the popup's other choices, this one is also for whoever has no softphone.
  useEffect(() => hearShell('popup-dismiss-call', phoneActions.dismissCall), [])
  return null
}
