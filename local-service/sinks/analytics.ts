// Stands in for the analytics service: stores events and recorded sessions, and says which features are on.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { gunzipSync } from 'node:zlib'
import { FeatureFlag } from '@/core/analytics/feature-flags'
import { readText, sendJson } from './sink'

interface AnalyticsEvent {
  event: string
  properties: Record<string, unknown>
}

export function isFeatureFlagName(name: string): name is FeatureFlag {
  return Object.values<string>(FeatureFlag).includes(name)
}

export class Analytics {
  /** All received events, the oldest first. */
  readonly events: AnalyticsEvent[] = []
  /** All received parts of recorded sessions, as text. */
  readonly recordings: string[] = []
  private isRecording = false
  private readonly flags = new Map<FeatureFlag, unknown>([[FeatureFlag.PosthogCaptureEnabled, null]])

  /** Turns a feature flag on. Pages notice this when they load, and open ones within five minutes. */
  turnOn(flag: FeatureFlag, payload: unknown = null): void {
    this.flags.set(flag, payload)
  }

  turnOff(flag: FeatureFlag): void {
    this.flags.delete(flag)
  }

  /** Pages that load from now on record their session, with the console if the app lets them. */
  recordSessions(): void {
    this.isRecording = true
  }

  async handleRequest(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    const text = await readText(request)
    if (path === '/e/' && text) this.events.push(...readEvents(text))
    if (path === '/s/' && text) this.recordings.push(unpackRecording(text))
    if (path === '/flags/') return sendJson(request, response, { flags: this.getFlags() })
    const sessionRecording = this.isRecording && { endpoint: '/s/', consoleLogRecordingEnabled: true }
    sendJson(request, response, path.endsWith('/config') ? { sessionRecording } : {})
  }

  private getFlags() {
    const toEntry = (key: FeatureFlag, id: number) => {
      const payload = this.flags.get(key) ?? undefined
      const metadata = { id, ...(payload !== undefined && { payload: JSON.stringify(payload) }) }
      return [key, { key, enabled: this.flags.has(key), metadata }]
    }
    return Object.fromEntries(Object.values(FeatureFlag).map(toEntry))
  }
}

/** Decompresses a part of a recorded session. Its fields are compressed one by one. */
function unpackRecording(text: string): string {
  const unpack = (_name: string, value: unknown) =>
    typeof value === 'string' && value.startsWith('\x1f\x8b')
      ? gunzipSync(Buffer.from(value, 'latin1')).toString()
      : value
  return JSON.stringify(JSON.parse(decodeBase64(text), unpack))
}

function readEvents(text: string): AnalyticsEvent[] {
  const content = JSON.parse(decodeBase64(text))
  return content.batch ?? [content].flat()
}

/** Returns the JSON of a request. A page that closes sends its last events as Base64. */
function decodeBase64(text: string): string {
  return /^[[{]/.test(text) ? text : Buffer.from(text, 'base64').toString()
}
