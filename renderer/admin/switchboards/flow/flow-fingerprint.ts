// Creates fingerprints of drawings. Two drawings with the same fingerprint would be stored alike.
import type { FlowData } from './flow'
import type { TextSenderGroup } from './node-settings'
import { createUncheckedRouting } from './write-routing'

/** Returns `undefined` if a text message is sent from a message group and the groups have not loaded. */
export function getFlowFingerprint(
  flow: FlowData,
  groups: readonly TextSenderGroup[] | undefined,
): string | undefined {
  if (!groups && flow.nodes.some(needsGroups)) return undefined
  let number = 1_000_000_000_000
  // Stored documents group the nodes by type, so the order differs from that in the editor.
  const nodes = flow.nodes.toSorted((one, other) => (one.id < other.id ? -1 : 1))
  return JSON.stringify(createUncheckedRouting({ ...flow, nodes }, groups ?? [], () => number++))
}

/** Returns whether the sender is a message group. A short number is the id of a group. */
function needsGroups(node: FlowData['nodes'][number]): boolean {
  return node.type === 'sms_notification' && /^\d{1,9}$/.test(node.data.sendFrom ?? '')
}
