import { useEffect } from 'react'
import { watchSignInsInOtherWindows } from '@/core/session/watch-sign-ins'
import { useConnectivityAlert } from '@/telephony/realtime/use-connectivity-alert'

/** Watches the network, and sign-ins and sign-outs in the main window. Renders nothing. */
export default function PopupBackgroundTasks() {
  useConnectivityAlert({ playConnectionChangeSound: false })
  useEffect(watchSignInsInOtherWindows, [])
  return null
}
