// Takes the place of the crash-reporting service.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { answerWith, readText } from './sink'

/** A failure, a trace or something else, as its type tells. */
interface CrashReport {
  type: string
  content: Record<string, unknown>
}

export class CrashReports {
  /** Everything that was told, the oldest first. */
  readonly reports: CrashReport[] = []

  async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const [, ...lines] = (await readText(request)).split('\n').filter(Boolean)
    // Each part stands on two lines: what it is, and its content.
    for (let index = 0; index + 1 < lines.length; index += 2) {
      const { type } = JSON.parse(lines[index] ?? '')
      this.reports.push({ type, content: JSON.parse(lines[index + 1] ?? '') })
    }
    answerWith(request, response, {})
  }
}
