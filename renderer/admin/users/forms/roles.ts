// The roles that can be selected. The service has several records for some of them, with different names.
import type { AssignedRole, UserRole } from '@/core/service/users'

const ROLE_NAMES = [
  'Super Administrator',
  'Senior Administrator',
  'Administrator',
  'Portal Unrestricted',
  'Portal Restricted',
  'Portal Limited',
] as const
type RoleName = (typeof ROLE_NAMES)[number]

/** Patterns for roles whose labels equal none of the names above. The first match counts. */
const ROLE_PATTERNS: [RegExp, RoleName][] = [
  [/portal unrestricted/, 'Portal Unrestricted'],
  [/portal restricted/, 'Portal Restricted'],
  [/portal limited/, 'Portal Limited'],
  [/^super_(admin|user)$|super administrator/, 'Super Administrator'],
  [/^vantri$|(internal|senior) administrator/, 'Senior Administrator'],
  [/^admin$|administrator/, 'Administrator'],
]

type Label = string | undefined

export interface UserRoleOption {
  id: number
  name: RoleName
}

/** Returns the selectable role that the labels of a role record stand for, or `undefined` for other roles. */
export function findRoleNameByLabels(labels: readonly Label[]): RoleName | undefined {
  const normalizedLabels = labels.map(normalize).filter(Boolean)
  for (const label of normalizedLabels) {
    if (label === 'internal administrator') return 'Senior Administrator'
    const name = ROLE_NAMES.find(known => normalize(known) === label)
    if (name) return name
  }
  return ROLE_PATTERNS.find(([pattern]) => normalizedLabels.some(label => pattern.test(label)))?.[1]
}

/** Returns one option for each name that has records. If the user has one of them, the option uses its id. */
export function getUserRoleOptions(
  records: readonly UserRole[],
  assignedRoles: readonly AssignedRole[] = [],
): UserRoleOption[] {
  const isAssigned = (record: UserRole) =>
    assignedRoles.some(({ name, type }) => name === (record.name ?? '') && type === (record.type ?? ''))
  return ROLE_NAMES.flatMap(name => {
    const matchingRecords = records.filter(
      record => Number.isFinite(record.id) && findRoleNameByLabels(getLabels(record)) === name,
    )
    const [first, ...others] = matchingRecords
    if (!first) return []
    const isNamed = (label: Label) => normalize(label) === normalize(name)
    const bestMatch = others.reduce(
      (best, other) => (!isNamed(getLabels(best)[0]) && getLabels(other).some(isNamed) ? other : best),
      first,
    )
    return { id: (matchingRecords.find(isAssigned) ?? bestMatch).id, name }
  })
}

/** Returns `undefined` if the user's role is not an option. */
export function findAssignedRoleOption(
  options: readonly UserRoleOption[],
  assignedRoles: readonly AssignedRole[],
  accountRole: string,
): UserRoleOption | undefined {
  const names = assignedRoles.map(({ type, name }) => findRoleNameByLabels([type, name]))
  const roleName = names.find(name => name !== undefined) ?? findRoleNameByLabels([accountRole])
  return options.find(({ name }) => name === roleName)
}

function getLabels({ resource_type, type, name }: UserRole): Label[] {
  return [resource_type, type, name].filter(label => normalize(label) !== '')
}

function normalize(label: Label): string {
  return (label ?? '').trim().toLowerCase()
}
