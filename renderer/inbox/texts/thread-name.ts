import type { MessageThread } from '@/core/service/messaging'

/** Whom one writes with: by name where somebody has given one. */
export function getThreadName({ name, external_phone_number }: MessageThread): string {
  return name || external_phone_number
}
