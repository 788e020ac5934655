import { useQuery } from '@tanstack/react-query'
import { allExtensionsQuery } from '@/core/records/extensions'
import type { Extension } from '@/core/service/extensions'
import { usePbxTimeZone } from '@/core/settings/system-settings'
import { deviceModelsQuery, directoriesQuery, phoneLinesQuery, phoneUsersQuery } from '../device-queries'

export type DeviceChoices = ReturnType<typeof useDeviceChoices>

/** What the form offers. What the service hasn't told yet is missing; that is not the same as none. */
export function useDeviceChoices(pbxId: number) {
  const queries = {
    models: useQuery(deviceModelsQuery()),
    users: useQuery(phoneUsersQuery(pbxId)),
    lines: useQuery(phoneLinesQuery(pbxId)),
    directories: useQuery(directoriesQuery(pbxId)),
  }
  const all = Object.values(queries)
  const failed = all.filter(({ data, errorUpdateCount }) => data === undefined && errorUpdateCount > 0)
  return {
    models: queries.models.data,
    users: queries.users.data,
    lines: queries.lines.data,
    directories: queries.directories.data,
    /** Of all extensions, also of those that are out of service. */
    extensionIds: useQuery({ ...allExtensionsQuery(pbxId), select: collectIds }).data,
    pbxTimeZone: usePbxTimeZone(pbxId).data,
    isKnown: all.every(({ data }) => data !== undefined),
    hasFailed: failed.length > 0,
    /** Whether all of it is known by now. */
    askAgain: async () => {
      const answers = await Promise.all(failed.map(({ refetch }) => refetch()))
      return answers.every(({ isSuccess }) => isSuccess)
    },
  }
}

function collectIds(extensions: readonly Extension[]): ReadonlySet<number> {
  return new Set(extensions.map(({ id }) => id))
}
