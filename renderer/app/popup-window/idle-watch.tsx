import { useEffect } from 'react'
import { followSignIns } from '@/core/session/follow-sign-ins'
import { useConnectivityAlert } from '@/telephony/realtime/use-connectivity-alert'

/** Watches the network, and sign-ins and sign-outs in the main window. Renders nothing. */
export default function IdleWatch() {
  useConnectivityAlert({ playConnectionChangeSound: false })
  useEffect(followSignIns, [])
  return null
}
