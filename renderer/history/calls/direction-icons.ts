import { ArrowLeftRight, PhoneIncoming, PhoneOutgoing } from 'lucide-react'
import { CallDirection } from '@/core/formats/call-records'

/** Goes with the word that `getDirectionText` has for it. */
export function getDirectionIcon(direction: CallDirection) {
  switch (direction) {
    case CallDirection.Inbound:
      return PhoneIncoming
    case CallDirection.Outbound:
      return PhoneOutgoing
    default:
      return ArrowLeftRight
  }
}
