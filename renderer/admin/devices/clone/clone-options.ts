// The users and lines that a copied phone can be assigned to.
import type { MenuItemDefinition } from '@/ui/menu/anchored-menu'
import type { PhoneLine } from '../device-queries'
import {
  formatFullNameAndUsername,
  formatPhoneLine,
  getAssignableUsers,
  getSelectableLinesOfUser,
  type UsersAndLines,
} from '../form/device-owner-rules'
import type { SelectedId } from '../form/device-values'

/** Returns the users as options, sorted by their lowest extension number, or by name if a user has none. */
export function getDeviceUserOptions(usersAndLines: UsersAndLines): MenuItemDefinition<SelectedId>[] {
  const lowestLineByUser = new Map<number, number>()
  for (const { userId, number } of usersAndLines.lines ?? []) {
    const value = Number.parseInt(number, 10)
    if (userId && value < (lowestLineByUser.get(userId) ?? Number.POSITIVE_INFINITY))
      lowestLineByUser.set(userId, value)
  }
  return getAssignableUsers(usersAndLines, undefined)
    .toSorted((one, other) => {
      const difference =
        (lowestLineByUser.get(one.id) ?? Number.NaN) - (lowestLineByUser.get(other.id) ?? Number.NaN)
      return difference || one.full_name.localeCompare(other.full_name)
    })
    .map(user => ({ value: user.id, content: formatFullNameAndUsername(user) }))
}

/** Returns the lines of the user as options, or all lines if no user is selected. */
export function getDeviceLineOptions(
  lines: readonly PhoneLine[] = [],
  userId: SelectedId,
): MenuItemDefinition<SelectedId>[] {
  return (userId ? getSelectableLinesOfUser(lines, userId) : lines)
    .toSorted((one, other) => Number.parseInt(one.number, 10) - Number.parseInt(other.number, 10))
    .map(line => ({ value: line.id, content: formatPhoneLine(line) }))
}
