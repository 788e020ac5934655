// The filter for the list of lines.
import type { Extension } from '@/core/service/extensions'

export interface LineFilterValues {
  /** Only staff can see inactive lines. */
  status: 'active' | 'inactive' | 'all'
  userIds: readonly number[]
  locationIds: readonly number[]
}

/** Returns the initial filter. If users are given, staff also see their inactive lines. */
export function getInitialLineFilter(userIds: readonly number[], isStaff: boolean): LineFilterValues {
  return { status: isStaff && userIds.length > 0 ? 'all' : 'active', userIds, locationIds: [] }
}

export function getClearedLineFilter(isStaff: boolean): LineFilterValues {
  return { status: isStaff ? 'all' : 'active', userIds: [], locationIds: [] }
}

export function countLineFilters(
  { status, userIds, locationIds }: LineFilterValues,
  isStaff: boolean,
): number {
  return [isStaff && status !== 'all', userIds.length > 0, locationIds.length > 0].filter(Boolean).length
}

export function isSameLineFilter(filter: LineFilterValues, otherFilter: LineFilterValues): boolean {
  return JSON.stringify(toLineQueryParams(filter)) === JSON.stringify(toLineQueryParams(otherFilter))
}

export function toLineQueryParams({ status, userIds, locationIds }: LineFilterValues) {
  return {
    status_filter: status === 'all' ? undefined : status,
    assigned_user_id: userIds,
    location_id: locationIds,
  }
}

/** Returns the ids in parameters of an address. Each parameter may contain several, separated by commas. */
export function parseIdParams(values: readonly string[]): number[] {
  return values
    .flatMap(value => value.split(','))
    .map(text => Number.parseInt(text, 10))
    .filter(id => id > 0)
}

export interface UserOrLocationOption {
  id: number
  name: string
}

/** Returns the users and locations of the lines, as options of the filter. */
export function getLineFilterOptions(lines: readonly Extension[]) {
  const users = new Map<number, string>()
  const locations = new Map<number, string>()
  for (const { assigned_user: user, location } of lines) {
    if (user) users.set(user.id, user.name || `User ${user.id}`)
    if (location) locations.set(location.id, location.name || `Location ${location.id}`)
  }
  return { users: sortByName(users), locations: sortByName(locations) }
}

const { compare } = new Intl.Collator(undefined, { numeric: true })

function sortByName(names: ReadonlyMap<number, string>): UserOrLocationOption[] {
  return [...names].map(([id, name]) => ({ id, name })).sort((one, other) => compare(one.name, other.name))
}
