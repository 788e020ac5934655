import { createDateFormatter } from '@/core/formats/date-formatter'
import type { RoomVoicemail } from '@/core/service/hotels'

/** Larger timestamps are in milliseconds, not in seconds. */
const MAX_SECONDS = 1_000_000_000_000

const timeFormat = createDateFormatter('en-US', { hour: 'numeric', minute: '2-digit', hour12: true })
const dayFormat = createDateFormatter('en-US', { month: '2-digit', day: '2-digit' })

/** Formats the time of a voicemail, such as "7:05 PM - 03/09". Returns invalid dates unchanged. */
export function formatVoicemailTime({ created_epoch, created_at }: RoomVoicemail): string | undefined {
  const timestamp = created_epoch ?? created_at
  if (timestamp == null || timestamp === '') return undefined
  const date = new Date(
    typeof timestamp === 'number' && timestamp <= MAX_SECONDS ? timestamp * 1000 : timestamp,
  )
  return Number.isNaN(date.getTime())
    ? String(timestamp)
    : `${timeFormat.format(date)} - ${dayFormat.format(date)}`
}
