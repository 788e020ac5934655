import { ArrowLeftRight, PhoneIncoming, PhoneOutgoing } from 'lucide-react'
import { CallDirection } from '@/core/formats/call-records'

/** Returns the icon that belongs to the text of `getCallDirectionText`. */
export function getCallDirectionIcon(direction: CallDirection) {
  switch (direction) {
    case CallDirection.Inbound:
      return PhoneIncoming
    case CallDirection.Outbound:
      return PhoneOutgoing
    default:
      return ArrowLeftRight
  }
}
