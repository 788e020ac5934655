// Turns the stored document back into what the editor draws. What it doesn't understand it keeps.
import { extractNodeIdFromUuid } from './endpoint-ids'
import {
  createEdge,
  type FlowData,
  type FlowEdge,
  type FlowNode,
  getKind,
  type KeptFromStored,
  type Settings,
} from './flow'
import { isSettings, listOptions, readNode, trimOptionId } from './node-settings'
import { findNodeType, getFixedHandles, INVALID_HANDLE } from './node-types'
import { readText } from './stored-values'
import { DEFAULT_OUTPUT } from './write-routing'

interface StoredNode {
  node: FlowNode
  storedId: string
  sources: Settings[]
  targets: Settings[]
}

/** None for what is no such document. */
export function convertRoutingToFlow(document: unknown): FlowData | undefined {
  const routing = Array.isArray(document) ? document[0] : document
  if (!isSettings(routing) || !isSettings(routing.nodes)) return undefined
  const stored = Object.entries(routing.nodes).flatMap(([kind, nodes]) =>
    [nodes]
      .flat()
      .filter(isSettings)
      .flatMap(node => readStoredNode(node, kind) ?? []),
  )
  const byInput = new Map(
    stored.flatMap(({ node, targets }) => targets.map(({ uuid }) => [uuid, node.id] as const)),
  )
  const byId = new Map(stored.map(({ node, storedId }) => [storedId, node.id] as const).reverse())
  const findTarget = (uuid: unknown): string | undefined => {
    if (typeof uuid !== 'string') return undefined
    // Some older documents name inputs that were never written.
    return byInput.get(uuid) ?? byId.get(extractNodeIdFromUuid(uuid) ?? '')
  }

  const edges: FlowEdge[] = []
  for (const { node, sources } of stored) {
    const open: string[] = []
    for (const source of sources) {
      const target = findTarget(source.target_uuid)
      if (target) edges.push(createEdge({ source: node.id, target, sourceHandle: findHandle(node, source) }))
      else open.push(nameOutput(source))
    }
    keep(node, { outputs: sources.map(nameOutput), openOutputs: open })
  }
  const reached = new Map(edges.toReversed().map(edge => [edge.target, edge]))
  for (const { node, targets } of stored) {
    const label = readText(targets[0]?.my_label)
    const first = reached.get(node.id)
    if (label && !first) keep(node, { openInput: label })
    else if (label && label !== 'Drop' && first) first.label = label
  }
  return { nodes: stored.map(({ node }) => node), edges }
}

function keep(node: FlowNode, more: KeptFromStored): void {
  node.data.kept = { ...node.data.kept, ...more }
}

function readStoredNode(stored: Settings, group: string): StoredNode | undefined {
  const storedId = readText(stored.id)
  if (!storedId) return undefined
  const endpoints = isSettings(stored.endpoints) ? stored.endpoints : {}
  const listEndpoints = (side: unknown) =>
    [side ?? []]
      .flat()
      .filter(isSettings)
      .filter(({ uuid }) => uuid)
  return {
    storedId,
    node: composeNode(stored, storedId, readText(stored.kind) ?? group),
    sources: listEndpoints(endpoints.sources),
    targets: listEndpoints(endpoints.targets),
  }
}

function composeNode(stored: Settings, storedId: string, kind: string): FlowNode {
  const type = findNodeType(kind)
  const position = { x: readPixels(stored.left), y: readPixels(stored.top) }
  const html = isSettings(stored.html) ? stored.html : {}
  const width = readText(stored.width)
  const height = readText(stored.height)
  const size = { ...(width && { width }), ...(height && height !== 'auto' && { height }) }
  if (!type) {
    return {
      id: `${kind}-${storedId}`,
      type: 'unknown',
      position,
      data: { kind, settings: html, kept: size },
    }
  }
  const id = type === 'start' ? type : `${type}-${storedId}`
  return readNode(type, { id, position }, { html, kept: size })
}

function readPixels(value: unknown): number {
  return Number.parseFloat(String(value)) || 0
}

/** By its option, else by its label. */
function nameOutput({ option_id, uuid, my_label }: Settings): string {
  const ofOption = readText(option_id) ?? String(uuid).match(/^(.+_option-.+)_src$/)?.[1] ?? null
  return trimOptionId(ofOption) ?? readText(my_label) ?? DEFAULT_OUTPUT.label
}

function findHandle(node: FlowNode, source: Settings): string | null {
  const name = nameOutput(source)
  if (listOptions(node).some(({ id }) => id === name)) return name
  if (node.type === 'dial_by_name') return INVALID_HANDLE.handle
  const fixed = getFixedHandles(getKind(node)).find(({ label }) => label === name)
  return fixed?.handle ?? (name === DEFAULT_OUTPUT.label ? null : name)
}
