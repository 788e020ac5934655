import { ArrowLeftRight, PhoneIncoming, PhoneOutgoing } from 'lucide-react'
import { CallDirection } from '@/core/formats/call-records'

export const DIRECTION_ICONS = {
  [CallDirection.Inbound]: PhoneIncoming,
  [CallDirection.Outbound]: PhoneOutgoing,
  [CallDirection.Internal]: ArrowLeftRight,
}
