// Tells where the service refuses requests for being too many, without a message for each refusal.
import { isAxiosError } from 'axios'
import type { HttpClient } from './http-client'

interface RateLimitReport {
  /** The route with `{id}` in place of everything that looks like an identifier. */
  url: string
  count: number
}

interface RateLimitOptions {
  coalesceWindowMs?: number
  onRateLimited: (report: RateLimitReport) => void
}

const TOO_MANY_REQUESTS = 429
const FIVE_MINUTES_MS = 300_000

/** The first refusal is reported at once, the others together when the window closes or `flush` is called. */
export function installRateLimitCoalescer(
  clients: HttpClient[],
  { coalesceWindowMs = FIVE_MINUTES_MS, onRateLimited }: RateLimitOptions,
): { flush: () => void } {
  let timer: ReturnType<typeof setTimeout> | undefined
  let counts = new Map<string, number>()

  const report = (url: string, count: number) => {
    try {
      onRateLimited({ url, count })
    } catch {
      // Counting must not break the request that was counted.
    }
  }
  const reportCounts = () => {
    const reported = counts
    counts = new Map()
    for (const [url, count] of reported) report(url, count)
  }
  const openWindow = () => {
    timer = setTimeout(() => {
      timer = undefined
      if (counts.size > 0) openWindow()
      reportCounts()
    }, coalesceWindowMs)
  }
  const count = (url: string) => {
    if (timer === undefined) {
      openWindow()
      report(url, 1)
    } else {
      counts.set(url, (counts.get(url) ?? 0) + 1)
    }
  }

  // The refusal of a request that was sent again passes here twice.
  const counted = new WeakSet<Error>()
  for (const { requester } of clients) {
    requester.interceptors.response.use(undefined, (error: unknown) => {
      if (isAxiosError(error) && error.response?.status === TOO_MANY_REQUESTS && !counted.has(error)) {
        counted.add(error)
        count(toRouteTemplate(error.config?.url))
      }
      throw error
    })
  }
  return {
    flush: () => {
      clearTimeout(timer)
      timer = undefined
      reportCounts()
    },
  }
}

function toRouteTemplate(url: string | undefined): string {
  if (!url) return 'unknown_url'
  const [path = ''] = url.split('?')
  return path
    .split('/')
    .map(segment => (isIdentifier(segment) ? '{id}' : segment))
    .join('/')
}

function isIdentifier(segment: string): boolean {
  return (
    /^\+?\d+$/.test(segment) ||
    /^[\da-f-]{16,}$/i.test(segment) ||
    /%[\da-f]{2}/i.test(segment) ||
    (segment.length >= 12 && /\d/.test(segment))
  )
}
