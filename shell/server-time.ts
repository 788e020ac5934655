import { net } from 'electron'
import { deployment } from './installation'

/** The time of a server that is surely right, whatever else it answers; null when none could be had. */
export async function fetchServerTime(): Promise<number | null> {
  try {
    const answer = await net.fetch(deployment.serverTime, {
      cache: 'no-store',
      signal: AbortSignal.timeout(5_000),
    })
    await answer.body?.cancel()
    // Repeated headers come as one text; a date has a comma of its own.
    const [date] = /^[^,]*(,[^,]*)?/.exec(answer.headers.get('date') ?? '') ?? []
    return Date.parse(date ?? '') || null
  } catch {
    return null
  }
}
