import type { TFunction } from 'i18next'
import { CallStatus } from '@/core/settings/call-status'

export function getCallStatusText(isOnHold: boolean, status: CallStatus, t: TFunction): string {
  if (isOnHold) return t('callStatus.onHold')
  switch (status) {
    case CallStatus.INITIAL:
    case CallStatus.CONNECTING:
      return t('callStatus.connecting')
    case CallStatus.RINGING:
      return t('callStatus.ringing')
    case CallStatus.CONNECTED:
      return t('callStatus.connected')
    default:
      return t('callStatus.ready')
  }
}
