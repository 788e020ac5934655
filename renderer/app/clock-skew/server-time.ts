// Compares the clock of this computer with that of a server.
import { getShellBridge, isDesktopApp } from '@/core/platform/platform'

interface ServerTimeSample {
  serverTimeMs: number
  /** The local time halfway between request and response. */
  localMidpointMs: number
}

const VERSION_INFO_PATH = '/version_info.json'
const SERVER_TIME_PROBE_TIMEOUT_MS = 5_000
const CLOCK_SKEW_MAX_ROUND_TRIP_MS = 10_000

/** Returns how many milliseconds the local clock is ahead (negative: behind), or null without a usable server time. */
export async function probeClockSkew(): Promise<number | null> {
  const sample = await (isDesktopApp() ? probeDesktopServerTime() : probeWebServerTime())
  return sample && sample.localMidpointMs - sample.serverTimeMs
}

async function probeDesktopServerTime(): Promise<ServerTimeSample | null> {
  const sentAt = Date.now()
  const serverTimeMs = await getShellBridge()?.invoke('get-server-time')
  return toSkewSample(serverTimeMs, sentAt, Date.now())
}

async function probeWebServerTime(): Promise<ServerTimeSample | null> {
  const sentAt = Date.now()
  const { headers } = await fetch(VERSION_INFO_PATH, {
    cache: 'no-store',
    signal: AbortSignal.timeout(SERVER_TIME_PROBE_TIMEOUT_MS),
  })
  const receivedAt = Date.now()
  // A cache returns the old date of a response, with its age in seconds.
  const age = Number(headers.get('age'))
  const ageMs = Number.isFinite(age) && age > 0 ? age * 1_000 : 0
  // Repeated headers are joined by commas, but each date also contains one.
  const [date = ''] = /^[^,]*(,[^,]*)?/.exec(headers.get('date') ?? '') ?? []
  return toSkewSample(Date.parse(date) + ageMs, sentAt, receivedAt)
}

/** Returns null without a server time, or if the response took too long for a useful comparison. */
function toSkewSample(serverTimeMs: unknown, sentAt: number, receivedAt: number): ServerTimeSample | null {
  const roundTrip = receivedAt - sentAt
  if (typeof serverTimeMs !== 'number' || Number.isNaN(serverTimeMs)) return null
  if (roundTrip < 0 || roundTrip > CLOCK_SKEW_MAX_ROUND_TRIP_MS) return null
  return { serverTimeMs, localMidpointMs: (sentAt + receivedAt) / 2 }
}
