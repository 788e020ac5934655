import { net } from 'electron'
import { deployment } from './installation'

/**
 * Returns the time of a server in epoch milliseconds, or null if it can't be reached. The status of the response
 * doesn't matter.
 */
export async function fetchServerTime(): Promise<number | null> {
  try {
    const response = await net.fetch(deployment.serverTime, {
      cache: 'no-store',
      signal: AbortSignal.timeout(5_000),
    })
    await response.body?.cancel()
    // Repeated headers are joined by commas, and a date itself contains one comma.
    const [date] = /^[^,]*(,[^,]*)?/.exec(response.headers.get('date') ?? '') ?? []
    return Date.parse(date ?? '') || null
  } catch {
    return null
  }
}
