import type { TFunction } from 'i18next'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import type { PhoneCall } from '../../../bridge/calls'

export function getIncomingCallAnnouncement(
  call: Pick<PhoneCall, 'isPageOrIntercom' | 'name' | 'number'>,
  t: TFunction,
): string {
  if (call.isPageOrIntercom) {
    return t('callAnnouncements.incomingCallNameOnly', { name: t('popup.callItem.pageIntercom') })
  }
  const name = call.name || t('popup.callItem.unknownCaller')
  const number = formatPhoneNumber(call.number)
  return number && number !== name
    ? t('callAnnouncements.incomingCall', { name, number })
    : t('callAnnouncements.incomingCallNameOnly', { name })
}
