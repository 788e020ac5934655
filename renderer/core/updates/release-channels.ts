// The release channels of the desktop app. There are none in a browser.
import { queryOptions, useQuery } from '@tanstack/react-query'
import { getShellBridge, isDesktopApp } from '@/core/platform/platform'
import { useUserSession } from '@/core/session/use-user-session'
import type { ReleaseChannel } from '../../../bridge/updates'
import { changeAppUpdateState } from './update-state'

const shellAnswer = { retry: false, staleTime: Number.POSITIVE_INFINITY } as const

const currentChannelsQuery = queryOptions({
  queryKey: ['releaseChannels', 'current'],
  queryFn: async () => {
    const channels = getShellBridge()?.channels
    const [followed = '', built = ''] = await Promise.all([
      channels?.getCurrentChannel(),
      channels?.getBuildEnv(),
    ])
    // This happens after a switch between channels with the same release, because no update is installed.
    if (built && built !== followed) {
      console.warn('The app follows another channel than it was built for:', { built, followed })
    }
    return { followed, built: built || followed }
  },
  enabled: isDesktopApp,
  ...shellAnswer,
})

/** This takes a while, because the shell checks which channels have a release. */
const availableChannelsQuery = queryOptions({
  queryKey: ['releaseChannels', 'available'],
  queryFn: async () => (await getShellBridge()?.channels.getAvailableChannels()) ?? [],
  enabled: isDesktopApp,
  ...shellAnswer,
})

/**
 * Returns the channel of the running release (`built`) and that of future updates (`followed`). Undefined while
 * loading.
 */
export function useCurrentReleaseChannels(): { followed: string; built: string } | undefined {
  return useQuery(currentChannelsQuery).data
}

/** Returns the channels that the user can select. */
export function useAvailableReleaseChannels() {
  const isInternal = useUserSession(session => session.isInternalUser)
  const { data, ...query } = useQuery(availableChannelsQuery)
  const channels = data
    ?.filter(({ internalOnly }) => isInternal || !internalOnly)
    .sort((one, other) => one.displayName.localeCompare(other.displayName))
  return { ...query, channels }
}

export function formatReleaseChannelName(name: string, channels: ReleaseChannel[] = []): string {
  return channels.find(channel => channel.name === name)?.displayName ?? name
}

/**
 * Switches to another release channel. The app restarts with a release of that channel, or the promise rejects with the
 * reason. Messages of the shell about the progress are handled like those of any other update.
 */
export async function switchReleaseChannel(name: string): Promise<void> {
  const nothing = { version: null, percent: null, news: null, isUpToDate: false } as const
  changeAppUpdateState({ ...nothing, step: 'checking' })
  let hasLeft = false
  try {
    const answer = await getShellBridge()?.channels.switchChannelWithUpdate(name)
    if (!answer?.success) throw new Error(answer?.error)
    hasLeft = true
  } finally {
    // The shell has cancelled a running download without sending a message.
    if (!hasLeft) changeAppUpdateState({ ...nothing, step: 'none' })
  }
}
