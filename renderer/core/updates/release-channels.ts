// The channels by which the desktop app gets its releases. A browser has none.
import { queryOptions, useQuery } from '@tanstack/react-query'
import { getBridge, isDesktopApp } from '@/core/platform/platform'
import { useUserSession } from '@/core/session/use-user-state'
import type { ReleaseChannel } from '../../../bridge/updates'
import { changeUpdateState } from './update-state'

const shellAnswer = { retry: false, staleTime: Number.POSITIVE_INFINITY } as const

const currentChannelsQuery = queryOptions({
  queryKey: ['releaseChannels', 'current'],
  queryFn: async () => {
    const channels = getBridge()?.channels
    const [followed = '', built = ''] = await Promise.all([
      channels?.getCurrentChannel(),
      channels?.getBuildEnv(),
    ])
    // So it stays after a switch between channels that have the same release.
    if (built && built !== followed) {
      console.warn('The app follows another channel than it was built for:', { built, followed })
    }
    return { followed, built: built || followed }
  },
  enabled: isDesktopApp,
  ...shellAnswer,
})

/** The shell looks which of them have a release, and that takes a while. */
const availableChannelsQuery = queryOptions({
  queryKey: ['releaseChannels', 'available'],
  queryFn: async () => (await getBridge()?.channels.getAvailableChannels()) ?? [],
  enabled: isDesktopApp,
  ...shellAnswer,
})

/** The one whose release runs, and the one whose next release comes; nothing while that isn't known. */
export function useCurrentChannels(): { followed: string; built: string } | undefined {
  return useQuery(currentChannelsQuery).data
}

/** Those that the user may choose. */
export function useAvailableChannels() {
  const isInternal = useUserSession(session => session.isInternalUser)
  const { data, ...query } = useQuery(availableChannelsQuery)
  const channels = data
    ?.filter(({ internalOnly }) => isInternal || !internalOnly)
    .sort((one, other) => one.displayName.localeCompare(other.displayName))
  return { ...query, channels }
}

export function nameChannel(name: string, channels: ReleaseChannel[] = []): string {
  return channels.find(channel => channel.name === name)?.displayName ?? name
}

/**
 * Ends in a restart with a release of that channel, or fails with the reason. What the shell tells meanwhile is
 * written down as for any other update.
 */
export async function switchReleaseChannel(name: string): Promise<void> {
  const nothing = { version: null, percent: null, news: null, isUpToDate: false } as const
  changeUpdateState({ ...nothing, step: 'checking' })
  let hasLeft = false
  try {
    const answer = await getBridge()?.channels.switchChannelWithUpdate(name)
    if (!answer?.success) throw new Error(answer?.error)
    hasLeft = true
  } finally {
    // Whatever was being fetched was broken off, and nobody tells.
    if (!hasLeft) changeUpdateState({ ...nothing, step: 'none' })
  }
}
