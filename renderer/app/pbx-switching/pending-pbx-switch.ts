// A switch that waits until the user has left a page: the navigation away from it carries the PBX along.
import type { PbxSummary } from '@/core/service/pbxes'

export function createPendingSwitch({ id, name }: PbxSummary) {
  return { pendingPbxSwitch: { id, name } }
}

/** The PBX that a navigation has brought, and what else its state holds. */
export function readPendingSwitch(state: unknown): { pbx: PbxSummary; rest: object | null } | undefined {
  if (typeof state !== 'object' || !state || !('pendingPbxSwitch' in state)) return undefined
  const { pendingPbxSwitch: pbx, ...rest } = state
  return isPbx(pbx) ? { pbx, rest: Object.keys(rest).length > 0 ? rest : null } : undefined
}

function isPbx(value: unknown): value is PbxSummary {
  return (
    typeof value === 'object' &&
    value !== null &&
    'id' in value &&
    'name' in value &&
    typeof value.id === 'number' &&
    typeof value.name === 'string'
  )
}
