// The ids that connect the nodes of a stored document. Each save generates new ones, except for options.
import { toStoredNodeId } from './flow'

const MIN_NUMBER = 1_000_000_000_000n
const NUMBER_COUNT = 9_000_000_000_000n
const START_UUID = 'start_node-source'
const OPTION_UUID_SUFFIX = '_src'

/** Returns a random number with 13 digits. */
export function generateEndpointNumber(): number {
  const [high = 0, low = 0] = crypto.getRandomValues(new Uint32Array(2))
  return Number((((BigInt(high) << 32n) | BigInt(low)) % NUMBER_COUNT) + MIN_NUMBER)
}

export function buildEndpointUuid(kind: string, editorId: string, number: number): string {
  return kind === 'start_node' ? START_UUID : `${kind}-${toStoredNodeId(editorId)}_${number}`
}

export function generateNodeOptionId(editorId: string): string {
  return `${toStoredNodeId(editorId)}_option-${generateEndpointNumber()}`
}

export function toNodeOptionEndpointUuid(optionId: string): string {
  return `${optionId}${OPTION_UUID_SUFFIX}`
}

export function isValidEndpointUuid(uuid: unknown): boolean {
  if (typeof uuid !== 'string') return false
  return uuid === START_UUID || /^.+_src$/.test(uuid) || /-.*_\d{10,}$/s.test(uuid)
}

/** Returns the id of the node that an endpoint belongs to. */
export function extractNodeIdFromUuid(uuid: string): string | undefined {
  if (uuid === START_UUID) return 'start_node'
  if (uuid.endsWith(OPTION_UUID_SUFFIX)) return uuid.slice(0, uuid.indexOf('_')) || undefined
  return uuid.match(/-(\d+)(?:_\d+)?$/)?.[1]
}
