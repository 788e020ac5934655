// Whose phone it is decides which line it has and what it is called.
import type { PhoneLine, PhoneUser } from '../device-queries'
import type { Choice } from './device-values'

/** Nothing stands for what the service hasn't told yet. */
export interface Colleagues {
  users: readonly PhoneUser[] | undefined
  lines: readonly PhoneLine[] | undefined
}

/** Older services don't tell whose a line is: then anybody may have any. */
export function tellsOwners(lines: readonly PhoneLine[] = []): boolean {
  return lines.some(({ userId }) => userId !== undefined)
}

/** Those who have a line, and whoever has the phone already. */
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

/** The chosen line as long as it is the user's, else their first. */
export function settleLine(chosen: Choice, userId: Choice, lines: readonly PhoneLine[] | undefined): Choice {
  if (userId === '' || !tellsOwners(lines)) return chosen
  const own = offerLines(lines, userId)
  return own.some(({ id }) => id === chosen) ? chosen : (own[0]?.id ?? '')
}

/** "Ada Bakker - 241" */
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
