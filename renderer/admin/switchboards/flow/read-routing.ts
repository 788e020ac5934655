// Reads the document that the telephone service runs. A document with nodes or connections that can't be read is an
// error: saving it would delete them.
import { deepEqual } from '@/core/formats/deep-equal'
import { extractNodeIdFromUuid } from './endpoint-ids'
import {
  createFlowEdge,
  type FlowData,
  type FlowEdge,
  type FlowNode,
  getStoredNodeKind,
  type StoredNodeParts,
  type StoredSettings,
} from './flow'
import {
  createNodeFromStoredSettings,
  getNodeOptionOutputs,
  isPlainObject,
  removeNodeTypeFromOptionId,
} from './node-settings'
import { DIAL_BY_NAME_FIXED_HANDLE, findNodeTypeNameByKind, getFixedNodeHandles } from './node-types'
import { isNonEmptyValue, readStoredText } from './stored-values'
import { DEFAULT_OUTPUT_DEFINITION, getDialByNameNodeOutputLabel } from './write-routing'

/**
 * Keeps the raw endpoints beside the flow node, because edges can be built only after every node
 * is known. `settings` stays as stored, so that duplicates can be compared before the editor's
 * conversion changes anything.
 */
interface StoredNode {
  node: FlowNode
  storedId: string
  settings: unknown
  sources: StoredSettings[]
  targets: StoredSettings[]
}

/** Reads a document whose `nodes` are grouped by kind. Returns `undefined` for any other value. */
export function convertRoutingToFlow(document: unknown): FlowData | undefined {
  const [routing, ...others] = Array.isArray(document) ? document : [document]
  if (!isPlainObject(routing) || !isPlainObject(routing.nodes)) return undefined
  if (others.some(isNonEmptyValue)) throw new Error('The document holds several switchboards.')
  // A group can be one node or a list of them. An object that holds nodes by their id counts as
  // one node here, so it fails in `readStoredNode` for want of an id.
  const stored = mergeDuplicates(
    Object.entries(routing.nodes).flatMap(([kind, nodes]) =>
      [nodes]
        .flat()
        .filter(isNonEmptyValue)
        .map(node => readStoredNode(node, kind)),
    ),
  )
  const byInput = new Map(
    stored.flatMap(({ node, targets }) =>
      targets.map(({ uuid }) => [readStoredText(uuid), node.id] as const),
    ),
  )
  // Reversed so that the first node wins if nodes of different kinds share a stored id, since a
  // `Map` keeps the last entry of a key.
  const byId = new Map(stored.map(({ node, storedId }) => [storedId, node.id] as const).reverse())
  const findTarget = ({ target_uuid }: StoredSettings): string | undefined => {
    const uuid = readStoredText(target_uuid)
    // In some older documents, the id of the input is wrong, but still contains the id of the node.
    return uuid === null ? undefined : (byInput.get(uuid) ?? byId.get(extractNodeIdFromUuid(uuid) ?? ''))
  }

  const edges = new Map<string, FlowEdge>()
  for (const { node, sources } of stored) {
    // Names are found for the whole node at once, because outputs without an option id are matched
    // to options by position.
    const names = getOutputNames(node, sources, source => findTarget(source) !== undefined)
    const openOutputs: string[] = []
    for (const [index, source] of sources.entries()) {
      const name = names[index] ?? DEFAULT_OUTPUT_DEFINITION.label
      const target = findTarget(source)
      const edge =
        target && createFlowEdge({ source: node.id, target, sourceHandle: findHandle(node, name, names) })
      if (edge) edges.set(edge.id, edge)
      else openOutputs.push(name)
    }
    addStoredParts(node, { outputs: names, openOutputs })
  }
  // The label of an input belongs to the first edge that reaches it, or to `openInput` if none
  // does. These are the same objects as in `edges`, so setting `label` below also changes the
  // result.
  const firstEdgeByTarget = new Map([...edges.values()].reverse().map(edge => [edge.target, edge]))
  for (const { node, targets } of stored) {
    const label = readStoredText(targets[0]?.my_label)
    const first = firstEdgeByTarget.get(node.id)
    if (label && !first) addStoredParts(node, { openInput: label })
    else if (label && label !== 'Drop' && first) first.label = label
  }
  return { nodes: stored.map(({ node }) => node), edges: [...edges.values()] }
}

/**
 * Merges with what is there: `createNode` has already stored the size, and the outputs and the
 * open input are added in separate calls. Plain assignment would lose the earlier parts.
 */
function addStoredParts(node: FlowNode, parts: StoredNodeParts): void {
  node.data.storedParts = { ...node.data.storedParts, ...parts }
}

/** Merges nodes that are stored twice, and keeps the connections of both. */
function mergeDuplicates(stored: StoredNode[]): StoredNode[] {
  // Starts share the id "start" whatever their stored id is. The stored ids must therefore be
  // compared before the settings, or two different starts with equal settings would be merged.
  const merged = new Map<string, StoredNode>()
  for (const entry of stored) {
    const first = merged.get(entry.node.id)
    if (!first) merged.set(entry.node.id, entry)
    else if (first.storedId !== entry.storedId) throw new Error('The document has two starts.')
    else if (deepEqual(first.settings, entry.settings)) {
      first.sources.push(...entry.sources)
      first.targets.push(...entry.targets)
    } else throw new Error(`Two nodes have the id "${entry.storedId}".`)
  }
  return [...merged.values()]
}

function readStoredNode(stored: unknown, group: string): StoredNode {
  const storedId = isPlainObject(stored) && readStoredText(stored.id)
  if (!storedId) throw new Error(`A node of the kind "${group}" has no id.`)
  const { kind, html, endpoints } = stored
  if (isNonEmptyValue(html) && !isPlainObject(html))
    throw new Error(`The node "${storedId}" has unknown settings.`)
  const { sources, targets } = isPlainObject(endpoints) ? endpoints : {}
  // An output without a uuid still counts if it has a target, whereas an input without a uuid is
  // dropped, as no output could refer to it.
  return {
    storedId,
    node: createNode(stored, storedId, readStoredText(kind) ?? group),
    settings: html,
    sources: listEndpoints(sources).filter(({ uuid, target_uuid }) => uuid || target_uuid),
    targets: listEndpoints(targets).filter(({ uuid }) => uuid),
  }
}

function listEndpoints(side: unknown): StoredSettings[] {
  // One endpoint may stand without a list if it has a `uuid` key. An object whose values are
  // objects would pass for a single endpoint and lose its connections in the filters, so it is
  // refused.
  if (isPlainObject(side) && !('uuid' in side) && Object.values(side).some(isPlainObject)) {
    throw new Error('The endpoints of a node are no list.')
  }
  return [side ?? []].flat().filter(isPlainObject)
}

function createNode(stored: StoredSettings, storedId: string, kind: string): FlowNode {
  const type = findNodeTypeNameByKind(kind)
  const position = { x: readPixels(stored.left), y: readPixels(stored.top) }
  const html = isPlainObject(stored.html) ? stored.html : {}
  const width = readStoredText(stored.width)
  const height = readStoredText(stored.height)
  const size = { ...(width && { width }), ...(height && height !== 'auto' && { height }) }
  // A node of an unknown kind keeps its kind and settings untouched instead of causing an error,
  // so its connections can still be read.
  if (!type) {
    return {
      id: `${kind}-${storedId}`,
      type: 'unknown',
      position,
      data: { kind, settings: html, storedParts: size },
    }
  }
  const id = type === 'start' ? type : `${type}-${storedId}`
  return createNodeFromStoredSettings(type, { id, position }, { html, storedParts: size })
}

/**
 * "120px" becomes 120. An absent or unreadable value gives `NaN`, which becomes 0.
 */
function readPixels(value: unknown): number {
  return Number.parseFloat(String(value)) || 0
}

/** Returns the option id or label of each output. Outputs without an option id are in the order of the options. */
function getOutputNames(
  node: FlowNode,
  sources: readonly StoredSettings[],
  isConnected: (source: StoredSettings) => boolean,
): string[] {
  const names = sources.map(getOutputName)
  const labels = getFixedNodeHandles(getStoredNodeKind(node)).map(({ label }) => label)
  const options = getNodeOptionOutputs(node).map(({ id }) => id)
  const isOfMissingOption = (source: StoredSettings, index: number) =>
    'options' in node.data && source.option_id && !options.includes(names[index] ?? '')
  // An output of an option that the node lacks is tolerated while it leads nowhere. With a target
  // it is an error, as the route would have no option to belong to.
  if (sources.some((source, index) => isOfMissingOption(source, index) && isConnected(source)))
    throw new Error(`The node "${node.id}" has a connection of an option that it lacks.`)
  const unnamedOptions = options.filter(id => !names.includes(id))
  const unnamed = sources.filter(
    ({ option_id }, index) => !option_id && ![...options, ...labels].includes(names[index] ?? ''),
  )
  if (unnamedOptions.length === 0) return names
  // Pairing by position is reliable only if the counts match. With two unnamed options and one
  // connected "Drag" output, it is unclear which option is meant, so the document is refused.
  if (unnamedOptions.length !== unnamed.length) {
    if (unnamed.some(isConnected))
      throw new Error(`The outputs of the node "${node.id}" don't name their options.`)
    return names
  }
  // For two options and the outputs "Drag", "Drag" and "On Timeout", the first two get the option
  // ids in order. "On Timeout" is a fixed label, so `indexOf` gives -1 and its name stays.
  return sources.map((source, index) => unnamedOptions[unnamed.indexOf(source)] ?? names[index] ?? '')
}

function getOutputName({ option_id, uuid, my_label }: StoredSettings): string {
  // The uuid can stand in for an absent option id: "5_option-1000000000001_src" gives
  // "5_option-1000000000001".
  const optionId = readStoredText(option_id) ?? String(uuid).match(/^(.+_option-.+)_src$/)?.[1] ?? null
  return removeNodeTypeFromOptionId(optionId) ?? readStoredText(my_label) ?? DEFAULT_OUTPUT_DEFINITION.label
}

/**
 * Option ids are tried before labels. An unfamiliar label becomes the handle itself, which keeps
 * such outputs apart, while the default label gives `null`. For `dial_by_name`, the label of the
 * fixed output depends on the names of all its outputs, hence `outputs`.
 */
function findHandle(node: FlowNode, name: string, outputs: string[]): string | null {
  if (getNodeOptionOutputs(node).some(({ id }) => id === name)) return name
  if (node.type === 'dial_by_name' && name === getDialByNameNodeOutputLabel({ outputs }))
    return DIAL_BY_NAME_FIXED_HANDLE.handle
  const fixed = getFixedNodeHandles(getStoredNodeKind(node)).find(({ label }) => label === name)
  return fixed?.handle ?? (name === DEFAULT_OUTPUT_DEFINITION.label ? null : name)
}
