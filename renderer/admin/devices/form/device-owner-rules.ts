// Rules that derive the line and the name of a phone from its user.
import type { PhoneLine, PhoneUser } from '../device-queries'
import type { Choice } from './device-values'

/** Users and lines of the PBX, each `undefined` until it has loaded. */
export interface Colleagues {
  users: readonly PhoneUser[] | undefined
  lines: readonly PhoneLine[] | undefined
}

/** Returns whether lines have a user. Older services don't report it; then each user may have any line. */
export function tellsOwners(lines: readonly PhoneLine[] = []): boolean {
  return lines.some(({ userId }) => userId !== undefined)
}

/** Returns the users who have a line, and the current user of the phone. */
export function offerUsers({ users = [], lines }: Colleagues, ownerId: number | undefined): PhoneUser[] {
  if (!tellsOwners(lines)) return [...users]
  const owners = new Set(lines?.map(({ userId }) => userId))
  const owner = users.find(({ id }) => id === ownerId && !owners.has(id))
  return [...users.filter(({ id }) => owners.has(id)), ...(owner ? [owner] : [])]
}

export function offerLines(lines: readonly PhoneLine[] = [], userId: Choice): readonly PhoneLine[] {
  if (userId === '') return []
  return tellsOwners(lines) ? lines.filter(line => line.userId === userId) : lines
}

/** Returns the selected line if it belongs to the user, otherwise the user's first line. */
export function settleLine(chosen: Choice, userId: Choice, lines: readonly PhoneLine[] | undefined): Choice {
  if (userId === '' || !tellsOwners(lines)) return chosen
  const own = offerLines(lines, userId)
  return own.some(({ id }) => id === chosen) ? chosen : (own[0]?.id ?? '')
}

/** Returns the name for a phone, such as "Ada Bakker - 241". */
export function proposeLabel({ users, lines }: Colleagues, userId: Choice, lineId: Choice): string {
  const user = users?.find(({ id }) => id === userId)
  const line = offerLines(lines, userId).find(({ id }) => id === lineId)
  return user && line ? `${user.full_name} - ${line.number}` : (user?.full_name ?? '')
}

export function nameUser({ full_name, username }: PhoneUser): string {
  return username ? `${full_name} (${username})` : full_name
}

export function nameLine({ number, name }: PhoneLine): string {
  return name ? `${number} — ${name}` : number
}
