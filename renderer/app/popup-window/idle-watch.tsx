import { useEffect } from 'react'
import { followSignIns } from '@/core/session/follow-sign-ins'
import { useConnectivityAlert } from '@/telephony/realtime/use-connectivity-alert'

/** Draws nothing: follows the network, and whoever signs in or out in the main window. */
export default function IdleWatch() {
  useConnectivityAlert({ playConnectionChangeSound: false })
  useEffect(followSignIns, [])
  return null
}
