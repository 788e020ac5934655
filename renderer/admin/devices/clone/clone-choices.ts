// The users and lines that a copied phone can be assigned to.
import type { MenuItem } from '@/ui/menu/anchored-menu'
import type { PhoneLine } from '../device-queries'
import { type Colleagues, nameLine, nameUser, offerLines, offerUsers } from '../form/device-owner-rules'
import type { Choice } from '../form/device-values'

/** Returns the users as options, sorted by their lowest line, or by name if a user has none. */
export function listOwners(colleagues: Colleagues): MenuItem<Choice>[] {
  const lowest = new Map<number, number>()
  for (const { userId, number } of colleagues.lines ?? []) {
    const value = Number.parseInt(number, 10)
    if (userId && value < (lowest.get(userId) ?? Number.POSITIVE_INFINITY)) lowest.set(userId, value)
  }
  return offerUsers(colleagues, undefined)
    .toSorted((one, other) => {
      const difference = (lowest.get(one.id) ?? Number.NaN) - (lowest.get(other.id) ?? Number.NaN)
      return difference || one.full_name.localeCompare(other.full_name)
    })
    .map(user => ({ value: user.id, content: nameUser(user) }))
}

/** Returns the lines of the user as options, or all lines if no user is selected. */
export function listLines(lines: readonly PhoneLine[] = [], userId: Choice): MenuItem<Choice>[] {
  return (userId ? offerLines(lines, userId) : lines)
    .toSorted((one, other) => Number.parseInt(one.number, 10) - Number.parseInt(other.number, 10))
    .map(line => ({ value: line.id, content: nameLine(line) }))
}
