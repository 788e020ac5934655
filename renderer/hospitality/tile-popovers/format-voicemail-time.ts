import type { RoomVoicemail } from '@/core/service/hotels'

/** Larger numbers are milliseconds, not seconds. */
const MOST_SECONDS = 1_000_000_000_000

const time = new Intl.DateTimeFormat('en-US', { hour: 'numeric', minute: '2-digit', hour12: true })
const day = new Intl.DateTimeFormat('en-US', { month: '2-digit', day: '2-digit' })

/** Formats the time of a voicemail, such as "7:05 PM - 03/09". Returns invalid dates unchanged. */
export function formatVoicemailTime({ created_epoch, created_at }: RoomVoicemail): string | undefined {
  const told = created_epoch ?? created_at
  if (told == null || told === '') return undefined
  const moment = new Date(typeof told === 'number' && told <= MOST_SECONDS ? told * 1000 : told)
  return Number.isNaN(moment.getTime()) ? String(told) : `${time.format(moment)} - ${day.format(moment)}`
}
