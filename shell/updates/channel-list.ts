// The available release channels: the default ones, until the list in the bucket has been loaded.
import type { ReleaseChannel } from '../../bridge/updates'

/** A release channel with its requirements for the running version. */
export interface ListedChannel extends ReleaseChannel {
  recommendedVersion?: unknown
  minimumVersion?: unknown
  requiredBy?: unknown
}

export type ChannelList = ReadonlyMap<string, ListedChannel>

const DEFAULTS: Omit<ReleaseChannel, 's3Path'>[] = [
  {
    name: 'prod',
    displayName: 'Production',
    internalOnly: false,
    risk: 'low',
    description: 'Stable release for production use',
  },
  {
    name: 'beta',
    displayName: 'Beta',
    internalOnly: false,
    risk: 'medium',
    description: 'Semi-stable release for Beta testing',
  },
  {
    name: 'staging',
    displayName: 'Staging',
    internalOnly: true,
    risk: 'medium',
    description: 'Pre-release testing version',
  },
  {
    name: 'dev',
    displayName: 'Development',
    internalOnly: true,
    risk: 'high',
    description: 'Development version for local testing',
  },
  {
    name: 'internal',
    displayName: 'Internal',
    internalOnly: true,
    risk: 'high',
    description: 'Internal testing version',
  },
  {
    name: 'nightly',
    displayName: 'Nightly',
    internalOnly: false,
    risk: 'high',
    description: 'Automated nightly build from main branch',
  },
]

/** In the order in which the user sees them. */
export const DEFAULT_RELEASE_CHANNELS: ChannelList = new Map(
  DEFAULTS.map(channel => [channel.name, { ...channel, s3Path: channel.name }]),
)

/**
 * Parses `channels.json`. Returns `undefined` unless it contains channels that all have a folder. Throws if the text
 * isn't JSON.
 */
export function parseChannelList(text: string): ChannelList | undefined {
  const list: unknown = JSON.parse(text)
  if (typeof list !== 'object' || list === null || Array.isArray(list)) return undefined
  const entries = Object.entries(list)
  if (entries.length === 0 || !entries.every(([, channel]) => hasFolder(channel))) return undefined
  // The key of an entry identifies the channel everywhere, so it replaces the `name` in the entry.
  return new Map(
    entries.map(([name, channel]) => [
      name,
      { ...channel, name, displayName: String(channel.displayName || name) },
    ]),
  )
}

function hasFolder(channel: unknown): boolean {
  const folder = Object(channel).s3Path
  return typeof folder === 'string' && folder !== ''
}
