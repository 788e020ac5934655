// Whether the host of the web app has newer pages than those that run here.
import { queryOptions, useQuery } from '@tanstack/react-query'
import { pollEvery } from '@/core/cache/query-client'
import { isDesktopApp } from '@/core/platform/platform'

const ASK_EVERY_MS = 5 * 60_000

const versionQuery = queryOptions({
  queryKey: ['currentAppVersion'],
  queryFn: async ({ signal }) => {
    const answer = await fetch('/version_info.json', { credentials: 'omit', cache: 'no-store', signal })
    if (!answer.ok) throw new Error(`The version file can't be read: ${answer.status}`)
    const content: unknown = await answer.json()
    if (typeof content !== 'object' || !content) throw new Error('The version file is empty')
    const version = Reflect.get(content, 'version')
    return { version: typeof version === 'string' ? version : null }
  },
  // The desktop app brings its own pages.
  enabled: () => !isDesktopApp(),
  refetchInterval: pollEvery(ASK_EVERY_MS),
  refetchIntervalInBackground: true,
  refetchOnWindowFocus: false,
  staleTime: Number.POSITIVE_INFINITY,
  retry: false,
  gcTime: 0,
})

export function useWebAppVersion() {
  const { data } = useQuery(versionQuery)
  return {
    latestVersion: data?.version ?? null,
    // One that doesn't tell its version is another one.
    isClientOutOfDate: data !== undefined && data.version !== __APP_VERSION__,
  }
}
