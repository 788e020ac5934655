// Compares the clock of this computer with that of a server.
import { getBridge, isDesktopApp } from '@/core/platform/platform'

interface ServerTimeSample {
  serverTimeMs: number
  /** The local time halfway between asking and being answered. */
  localMidpointMs: number
}

const VERSION_INFO_PATH = '/version_info.json'
const SERVER_TIME_PROBE_TIMEOUT_MS = 5_000
const CLOCK_SKEW_MAX_ROUND_TRIP_MS = 10_000

/** How far the local clock is ahead, in milliseconds; null when no server could tell. */
export async function probeClockSkew(): Promise<number | null> {
  const sample = await (isDesktopApp() ? probeDesktopServerTime() : probeWebServerTime())
  return sample && sample.localMidpointMs - sample.serverTimeMs
}

async function probeDesktopServerTime(): Promise<ServerTimeSample | null> {
  const sentAt = Date.now()
  const serverTimeMs = await getBridge()?.invoke('get-server-time')
  return toSkewSample(serverTimeMs, sentAt, Date.now())
}

async function probeWebServerTime(): Promise<ServerTimeSample | null> {
  const sentAt = Date.now()
  const { headers } = await fetch(VERSION_INFO_PATH, {
    cache: 'no-store',
    signal: AbortSignal.timeout(SERVER_TIME_PROBE_TIMEOUT_MS),
  })
  const receivedAt = Date.now()
  // A cache on the way repeats an old date and tells how old it is.
  const age = Number(headers.get('age'))
  const ageMs = Number.isFinite(age) && age > 0 ? age * 1_000 : 0
  // Repeated headers come as one text; a date has a comma of its own.
  const [date = ''] = /^[^,]*(,[^,]*)?/.exec(headers.get('date') ?? '') ?? []
  return toSkewSample(Date.parse(date) + ageMs, sentAt, receivedAt)
}

/** None when the server said nothing, or when the answer took too long to tell a time by. */
function toSkewSample(serverTimeMs: unknown, sentAt: number, receivedAt: number): ServerTimeSample | null {
  const roundTrip = receivedAt - sentAt
  if (typeof serverTimeMs !== 'number' || Number.isNaN(serverTimeMs)) return null
  if (roundTrip < 0 || roundTrip > CLOCK_SKEW_MAX_ROUND_TRIP_MS) return null
  return { serverTimeMs, localMidpointMs: (sentAt + receivedAt) / 2 }
}
