import { useAtomValue } from 'jotai'
import { WebphoneStatus, webphoneStatusAtom } from '@/telephony/phone/phone-status'
import { useOnlineStatus } from '@/telephony/realtime/connection-status'

/**
 * Returns whether the PBX is connected and receives the user's actions. The audio of a call may continue without it.
 */
export function useIsPbxConnected(): boolean {
  const isOnline = useOnlineStatus()
  const status = useAtomValue(webphoneStatusAtom)
  return isOnline && (status === WebphoneStatus.READY || status === WebphoneStatus.MIC_DENIED)
}
