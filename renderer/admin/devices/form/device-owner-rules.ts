// Rules that derive the line and the name of a phone from its user.
import type { DeviceOwnerOption, PhoneLine } from '../device-queries'
import type { SelectedId } from './device-values'

/** Users and lines of the PBX, each `undefined` until it has loaded. */
export interface UsersAndLines {
  users: readonly DeviceOwnerOption[] | undefined
  lines: readonly PhoneLine[] | undefined
}

/** Returns whether any line has a user. Older versions of the service report none: then any user may have any line. */
export function hasAnyLineUser(lines: readonly PhoneLine[] = []): boolean {
  return lines.some(({ userId }) => userId !== undefined)
}

/** Returns the users who have a line, and the current user of the phone. Returns all users if no line has a user. */
export function getAssignableUsers(
  { users = [], lines }: UsersAndLines,
  ownerId: number | undefined,
): DeviceOwnerOption[] {
  if (!hasAnyLineUser(lines)) return [...users]
  const owners = new Set(lines?.map(({ userId }) => userId))
  const owner = users.find(({ id }) => id === ownerId && !owners.has(id))
  return [...users.filter(({ id }) => owners.has(id)), ...(owner ? [owner] : [])]
}

/** Returns the lines of a user, or all lines if no line has a user. */
export function getSelectableLinesOfUser(
  lines: readonly PhoneLine[] = [],
  userId: SelectedId,
): readonly PhoneLine[] {
  if (userId === '') return []
  return hasAnyLineUser(lines) ? lines.filter(line => line.userId === userId) : lines
}

/** Returns the selected line if it belongs to the user, otherwise the user's first line. */
export function getSelectedOrFirstLineOfUser(
  selectedLineId: SelectedId,
  userId: SelectedId,
  lines: readonly PhoneLine[] | undefined,
): SelectedId {
  if (userId === '' || !hasAnyLineUser(lines)) return selectedLineId
  const userLines = getSelectableLinesOfUser(lines, userId)
  return userLines.some(({ id }) => id === selectedLineId) ? selectedLineId : (userLines[0]?.id ?? '')
}

/** Returns the name for a phone, such as "Ada Bakker - 241". */
export function generateDeviceName(
  { users, lines }: UsersAndLines,
  userId: SelectedId,
  lineId: SelectedId,
): string {
  const user = users?.find(({ id }) => id === userId)
  const line = getSelectableLinesOfUser(lines, userId).find(({ id }) => id === lineId)
  return user && line ? `${user.full_name} - ${line.number}` : (user?.full_name ?? '')
}

export function formatFullNameAndUsername({ full_name, username }: DeviceOwnerOption): string {
  return username ? `${full_name} (${username})` : full_name
}

export function formatPhoneLine({ number, name }: { number: string; name?: string }): string {
  return name ? `${number} — ${name}` : number
}
