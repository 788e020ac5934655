// The roles that can be selected. The service has several records for some of them, with different names.
import type { UserRole, UserRoles } from '@/core/service/users'

const ROLE_NAMES = [
  'Super Administrator',
  'Senior Administrator',
  'Administrator',
  'Portal Unrestricted',
  'Portal Restricted',
  'Portal Limited',
] as const
type RoleName = (typeof ROLE_NAMES)[number]

/** Patterns for roles whose labels contain none of the names above. The first match counts. */
const SIGNS: [RegExp, RoleName][] = [
  [/portal unrestricted/, 'Portal Unrestricted'],
  [/portal restricted/, 'Portal Restricted'],
  [/portal limited/, 'Portal Limited'],
  [/^super_(admin|user)$|super administrator/, 'Super Administrator'],
  [/^vantri$|(internal|senior) administrator/, 'Senior Administrator'],
  [/^admin$|administrator/, 'Administrator'],
]

type Label = string | undefined
type HeldRole = UserRoles['roles'][number]

export interface UserRoleOption {
  id: number
  name: RoleName
}

export function findUserRoleName(labels: readonly Label[]): RoleName | undefined {
  const words = labels.map(normalize).filter(Boolean)
  for (const word of words) {
    if (word === 'internal administrator') return 'Senior Administrator'
    const name = ROLE_NAMES.find(known => normalize(known) === word)
    if (name) return name
  }
  return SIGNS.find(([sign]) => words.some(word => sign.test(word)))?.[1]
}

/** Returns one option for each name. If the user has one of its records, the option uses that record. */
export function getUserRoleOptions(
  records: readonly UserRole[],
  held: readonly HeldRole[] = [],
): UserRoleOption[] {
  const isHeld = (record: UserRole) =>
    held.some(({ name, type }) => name === (record.name ?? '') && type === (record.type ?? ''))
  return ROLE_NAMES.flatMap(name => {
    const namesakes = records.filter(
      record => Number.isFinite(record.id) && findUserRoleName(readLabels(record)) === name,
    )
    const [first, ...others] = namesakes
    if (!first) return []
    const isNamed = (label: Label) => normalize(label) === normalize(name)
    const plainest = others.reduce(
      (best, other) => (!isNamed(readLabels(best)[0]) && readLabels(other).some(isNamed) ? other : best),
      first,
    )
    return { id: (namesakes.find(isHeld) ?? plainest).id, name }
  })
}

/** Returns `undefined` if the user's role is not an option. */
export function findAssignedRoleOption(
  options: readonly UserRoleOption[],
  held: readonly HeldRole[],
  accountRole: string,
): UserRoleOption | undefined {
  const names = held.map(({ type, name }) => findUserRoleName([type, name]))
  const wanted = names.find(name => name !== undefined) ?? findUserRoleName([accountRole])
  return options.find(({ name }) => name === wanted)
}

function readLabels({ resource_type, type, name }: UserRole): Label[] {
  return [resource_type, type, name].filter(label => normalize(label) !== '')
}

function normalize(label: Label): string {
  return (label ?? '').trim().toLowerCase()
}
