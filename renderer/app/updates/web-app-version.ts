// Checks whether the host of the web app has a newer version than the running one.
import { queryOptions } from '@tanstack/react-query'
import { createPollingInterval, queryClient } from '@/core/cache/query-client'
import { isDesktopApp } from '@/core/platform/platform'

const POLL_INTERVAL_MS = 5 * 60_000

export const webAppVersionQuery = queryOptions({
  queryKey: ['currentAppVersion'],
  queryFn: async ({ signal }) => {
    const response = await fetch('/version_info.json', { credentials: 'omit', cache: 'no-store', signal })
    if (!response.ok) throw new Error(`The version file can't be read: ${response.status}`)
    const content: unknown = await response.json()
    if (typeof content !== 'object' || !content) throw new Error('The version file is empty')
    const version = Reflect.get(content, 'version')
    return { version: typeof version === 'string' ? version : null }
  },
  // The desktop app contains its own pages.
  enabled: () => !isDesktopApp(),
  refetchInterval: createPollingInterval(POLL_INTERVAL_MS),
  refetchIntervalInBackground: true,
  refetchOnWindowFocus: false,
  staleTime: Number.POSITIVE_INFINITY,
  retry: false,
  gcTime: 0,
})

/** Checks now whether the host has another version. Resolves to false if it doesn't respond, and in the desktop app. */
export async function hasNewWebAppVersion(): Promise<boolean> {
  if (isDesktopApp()) return false
  const check = queryClient.fetchQuery({ ...webAppVersionQuery, staleTime: 0 })
  return check.then(isOtherVersion, () => false)
}

/** A version file without a version counts as another version. */
export const isOtherVersion = ({ version }: { version: string | null }) => version !== __APP_VERSION__
