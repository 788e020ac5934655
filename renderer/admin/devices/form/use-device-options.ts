import { useQuery } from '@tanstack/react-query'
import { usePbxTimeZone } from '@/core/settings/system-settings'
import {
  deviceModelsQuery,
  deviceOwnerOptionsQuery,
  phoneBooksQuery,
  phoneLinesQuery,
} from '../device-queries'

export type DeviceFieldOptions = ReturnType<typeof useDeviceFieldOptions>

/** Loads the options of the form. Options are `undefined`, not empty, until they have loaded. */
export function useDeviceFieldOptions(pbxId: number) {
  const queries = {
    models: useQuery(deviceModelsQuery()),
    users: useQuery(deviceOwnerOptionsQuery(pbxId)),
    lines: useQuery(phoneLinesQuery(pbxId)),
    directories: useQuery(phoneBooksQuery(pbxId)),
  }
  const allQueries = Object.values(queries)
  const failedQueries = allQueries.filter(
    ({ data, errorUpdateCount }) => data === undefined && errorUpdateCount > 0,
  )
  return {
    models: queries.models.data,
    users: queries.users.data,
    lines: queries.lines.data,
    directories: queries.directories.data,
    pbxTimeZone: usePbxTimeZone(pbxId).data,
    hasLoaded: allQueries.every(({ data }) => data !== undefined),
    hasFailed: failedQueries.length > 0,
    /** Refetches what failed to load. Resolves to whether all of it has loaded now. */
    refetchFailed: async () => {
      const results = await Promise.all(failedQueries.map(({ refetch }) => refetch()))
      return results.every(({ isSuccess }) => isSuccess)
    },
  }
}
