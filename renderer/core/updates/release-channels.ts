// The release channels of the desktop app. There are none in a browser.
import { queryOptions, useQuery } from '@tanstack/react-query'
import { getShellBridge, isDesktopApp } from '@/core/platform/platform'
import { useUserSession } from '@/core/session/use-user-session'
import type { ReleaseChannel } from '../../../bridge/updates'
import { changeAppUpdateState } from './update-state'

const SHELL_QUERY_OPTIONS = { retry: false, staleTime: Number.POSITIVE_INFINITY } as const

const currentChannelsQuery = queryOptions({
  queryKey: ['releaseChannels', 'current'],
  queryFn: async () => {
    const channels = getShellBridge()?.channels
    const [updateChannel = '', buildChannel = ''] = await Promise.all([
      channels?.getCurrentChannel(),
      channels?.getBuildEnv(),
    ])
    // This happens after a switch between channels with the same release, because no update is installed.
    if (buildChannel && buildChannel !== updateChannel) {
      console.warn('The app gets updates from another channel than it was built for:', {
        buildChannel,
        updateChannel,
      })
    }
    return { updateChannel, buildChannel: buildChannel || updateChannel }
  },
  enabled: isDesktopApp,
  ...SHELL_QUERY_OPTIONS,
})

/** This takes a while, because the shell checks which channels have a release. */
const availableChannelsQuery = queryOptions({
  queryKey: ['releaseChannels', 'available'],
  queryFn: async () => (await getShellBridge()?.channels.getAvailableChannels()) ?? [],
  enabled: isDesktopApp,
  ...SHELL_QUERY_OPTIONS,
})

/**
 * Returns the channel of the running release (`buildChannel`) and that of future updates (`updateChannel`). Undefined
 * while loading.
 */
export function useBuildChannelAndUpdateChannel():
  | { updateChannel: string; buildChannel: string }
  | undefined {
  return useQuery(currentChannelsQuery).data
}

/** Returns the channels that the user can select. */
export function useAvailableReleaseChannels() {
  const isInternal = useUserSession(session => session.isInternalUser)
  const { data, ...query } = useQuery(availableChannelsQuery)
  const channels = data
    ?.filter(({ internalOnly }) => isInternal || !internalOnly)
    .sort((left, right) => left.displayName.localeCompare(right.displayName))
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
  const noResult = { version: null, percent: null, checkResult: null, isUpToDate: false } as const
  changeAppUpdateState({ ...noResult, step: 'checking' })
  let hasSwitched = false
  try {
    const response = await getShellBridge()?.channels.switchChannelWithUpdate(name)
    if (!response?.success) throw new Error(response?.error)
    hasSwitched = true
  } finally {
    // The shell has canceled a running download without sending a message.
    if (!hasSwitched) changeAppUpdateState({ ...noResult, step: 'none' })
  }
}
