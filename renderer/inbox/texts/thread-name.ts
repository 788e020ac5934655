import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import type { MessageThread } from '@/core/service/messaging'

/** Returns the name of a thread. A thread without one is named after its number, which the service writes as digits. */
export function getThreadName({ name, external_phone_number: number }: MessageThread): string {
  return name && name !== number ? name : formatPhoneNumber(number) || number
}
