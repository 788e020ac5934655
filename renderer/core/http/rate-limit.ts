// Reports requests that the service rejected because of its rate limit, grouped by route.
import { isAxiosError } from 'axios'
import type { HttpClient } from './http-client'

interface RateLimitReport {
  /** The path, with `{id}` instead of identifiers. */
  url: string
  count: number
}

interface RateLimitOptions {
  coalesceWindowMs?: number
  onRateLimited: (report: RateLimitReport) => void
}

const TOO_MANY_REQUESTS = 429
const FIVE_MINUTES_MS = 300_000

/** Reports the first rejected request immediately, and the others when the time window ends or `flush` is called. */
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
      // An error in the report must not affect the request.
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

  // The error of a repeated request passes this interceptor twice.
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
