// Before a switch to another PBX, the app leaves the page, because the user may want to stay for unsaved changes. The
// state of that navigation contains the new PBX.
import type { PbxSummary } from '@/core/service/pbxes'

/** Returns the state for the navigation that leaves the page before a switch to this PBX. */
export function createPbxSwitchNavigationState({ id, name }: PbxSummary) {
  return { pendingPbxSwitch: { id, name } }
}

/** Returns the PBX from the state of a navigation and the rest of that state, or undefined if it contains no PBX. */
export function readPbxSwitchNavigationState(
  state: unknown,
): { pbx: PbxSummary; rest: object | null } | undefined {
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
