// Replaces the crash reporting service.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { readText, sendJson } from './sink'

/** An error, a trace or another item, depending on its type. */
interface CrashReport {
  type: string
  content: Record<string, unknown>
}

export class CrashReports {
  /** All received items, the oldest first. */
  readonly reports: CrashReport[] = []

  async handleRequest(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const [, ...lines] = (await readText(request)).split('\n').filter(Boolean)
    // Each item has two lines: its header and its content.
    for (let index = 0; index + 1 < lines.length; index += 2) {
      const { type } = JSON.parse(lines[index] ?? '')
      this.reports.push({ type, content: JSON.parse(lines[index + 1] ?? '') })
    }
    sendJson(request, response, {})
  }
}
