import { useAtomValue } from 'jotai'
import { WebphoneStatus, webphoneStatusAtom } from '@/telephony/phone/phone-status'
import { useOnlineStatus } from '@/telephony/realtime/connection-status'

/** Whether the PBX hears what the user does with a call. The sound may well go on without it. */
export function useIsLineUp(): boolean {
  const isOnline = useOnlineStatus()
  const status = useAtomValue(webphoneStatusAtom)
  return isOnline && (status === WebphoneStatus.READY || status === WebphoneStatus.MIC_DENIED)
}
