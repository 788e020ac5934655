import { useConnectivityAlert } from '@/telephony/realtime/use-connectivity-alert'

/** Draws nothing: notes when the network of this window goes and comes. */
export default function NetworkWatch() {
  useConnectivityAlert({ playConnectionChangeSound: false })
  return null
}
