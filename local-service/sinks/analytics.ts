// Takes the place of the analytics service: keeps what people did, and tells which features are on.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { FeatureFlag } from '@/core/analytics/feature-flags'
import { answerWith, readText } from './sink'

interface AnalyticsEvent {
  event: string
  properties: Record<string, unknown>
}

export function isFeatureFlag(name: string): name is FeatureFlag {
  return Object.values<string>(FeatureFlag).includes(name)
}

export class Analytics {
  /** Everything that was told, the oldest first. */
  readonly events: AnalyticsEvent[] = []
  private readonly flags = new Map<FeatureFlag, unknown>([[FeatureFlag.PosthogCaptureEnabled, null]])

  /** Pages hear of it when they ask again: those that open, and the others within five minutes. */
  turnOn(flag: FeatureFlag, payload: unknown = null): void {
    this.flags.set(flag, payload)
  }

  turnOff(flag: FeatureFlag): void {
    this.flags.delete(flag)
  }

  async answer(request: IncomingMessage, response: ServerResponse, path: string): Promise<void> {
    const text = await readText(request)
    if (path === '/e/' && text) this.events.push(...readEvents(text))
    answerWith(request, response, path === '/flags/' ? { flags: this.describeFlags() } : {})
  }

  private describeFlags() {
    const describe = (key: FeatureFlag, id: number) => {
      const payload = this.flags.get(key) ?? undefined
      const metadata = { id, ...(payload !== undefined && { payload: JSON.stringify(payload) }) }
      return [key, { key, enabled: this.flags.has(key), metadata }]
    }
    return Object.fromEntries(Object.values(FeatureFlag).map(describe))
  }
}

/** A page that closes sends its last events in another form. */
function readEvents(text: string): AnalyticsEvent[] {
  const content = JSON.parse(/^[[{]/.test(text) ? text : Buffer.from(text, 'base64').toString())
  return content.batch ?? [content].flat()
}
