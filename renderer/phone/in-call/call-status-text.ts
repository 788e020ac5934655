import type { TFunction } from 'i18next'
import { WebphoneStatus } from '@/telephony/phone/phone-status'

export function getCallStatusText(isOnHold: boolean, status: WebphoneStatus, t: TFunction): string {
  if (isOnHold) return t('callStatus.onHold')
  switch (status) {
    case WebphoneStatus.CALL_CONNECTING:
      return t('callStatus.connecting')
    case WebphoneStatus.RINGING:
      return t('callStatus.ringing')
    case WebphoneStatus.CALL_ACTIVE:
      return t('callStatus.connected')
    default:
      return t('callStatus.ready')
  }
}
