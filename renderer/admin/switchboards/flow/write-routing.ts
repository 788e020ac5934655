// Converts the editor's drawing to the document that the telephone service runs.
import { buildEndpointUuid, generateEndpointNumber, toNodeOptionEndpointUuid } from './endpoint-ids'
import {
  type FlowData,
  type FlowEdge,
  type FlowNode,
  getStoredNodeKind,
  groupFlowEdges,
  type StoredNodeParts,
  type StoredSettings,
  toStoredNodeId,
} from './flow'
import { getNodeOptionOutputs, type TextSenderGroup, toStoredNodeSettings } from './node-settings'
import {
  DIAL_BY_NAME_FIXED_HANDLE,
  getFixedNodeHandles,
  type NodeHandlePosition,
  OPTION_KINDS,
  ROUTING_KIND_ORDER,
  TERMINAL_NODE_KINDS,
} from './node-types'

/**
 * Outputs and inputs share this shape, told apart by `is_source`: an output carries `target_uuid`,
 * an input `source_uuid`. An output with two connections is stored as two endpoints with the same
 * label.
 */
interface RoutingEndpoint {
  anchor: NodeHandlePosition
  is_source: boolean
  uuid: string
  my_label: string
  target_uuid?: string | null
  source_uuid?: string | null
  /** The option that the output belongs to. */
  option_id?: string
}

/** Nodes at which a path ends have an empty object instead of outputs. */
type Endpoints = RoutingEndpoint[] | [Record<string, never>]

/**
 * `top`, `left`, `width` and `height` are CSS lengths as text, such as "220px". `html` holds the
 * settings and is absent on the start node.
 */
interface RoutingNode {
  id: string
  kind: string
  top: string
  left: string
  width: string
  height: string
  endpoints: { sources: Endpoints; targets: Endpoints }
  html?: StoredSettings
}

/**
 * `start_node` holds a single node, while the other kinds hold arrays. `getRoutingNodesOfKind`
 * hides this difference from readers.
 */
export interface SwitchboardRouting {
  nodes: Record<string, RoutingNode | RoutingNode[]>
}

/**
 * `edges` has at least two entries, because a single connection is no conflict.
 */
export interface FixedOutputConflict {
  node: FlowNode
  handle: string
  edges: FlowEdge[]
}

/** Finds fixed outputs with several connections. It would be ambiguous which of them a call follows. */
export function findFixedHandleConflicts({ nodes, edges }: FlowData): FixedOutputConflict[] {
  return nodes.flatMap(node =>
    getFixedNodeHandles(getStoredNodeKind(node)).flatMap(({ handle }) => {
      // Both the node and the handle must match, since the same fixed handle occurs on each node
      // of a kind.
      const handleEdges = edges.filter(
        ({ source, sourceHandle }) => source === node.id && sourceHandle === handle,
      )
      return handleEdges.length > 1 ? [{ node, handle, edges: handleEdges }] : []
    }),
  )
}

/** Throws an error if a node is of an unknown kind, or a fixed output has several connections. */
export function convertFlowToRouting(
  flow: FlowData,
  messagingGroups: readonly TextSenderGroup[],
): SwitchboardRouting {
  const unknown = flow.nodes.find(({ type }) => type === 'unknown')
  if (unknown) {
    const kind = getStoredNodeKind(unknown)
    throw new Error(`Unknown node type "${kind}": this version of the editor can't save it.`)
  }
  // This has to precede the conversion, which would store both connections of such an output as
  // separate endpoints without complaint.
  const conflicts = findFixedHandleConflicts(flow)
  if (conflicts.length > 0)
    throw new Error(`Each output must lead to one target. ${formatConflicts(conflicts)}`)
  return createUncheckedRouting(flow, messagingGroups, generateEndpointNumber)
}

/**
 * Two conflicting edges e1 and e2 give "kind (node id) handle: e1 vs e2". Several conflicts are
 * joined with semicolons.
 */
function formatConflicts(conflicts: FixedOutputConflict[]): string {
  return conflicts
    .map(
      ({ node, handle, edges }) =>
        `${getStoredNodeKind(node)} (${node.id}) ${handle}: ${edges.map(({ id }) => id).join(' vs ')}`,
    )
    .join('; ')
}

/** Returns equal documents for equal drawings in any order of connections, except for the generated numbers. */
export function createUncheckedRouting(
  { nodes, edges }: FlowData,
  messagingGroups: readonly TextSenderGroup[],
  generateNumber: () => number,
): SwitchboardRouting {
  const nodesById = new Map(nodes.map(node => [node.id, node]))
  // Edges that have lost one of their nodes are dropped here, so they create neither an input nor
  // an output.
  const validEdges = edges.filter(({ source, target }) => nodesById.has(source) && nodesById.has(target))
  const edgesBySource = groupFlowEdges(validEdges, 'source')
  const edgesByTarget = groupFlowEdges(validEdges, 'target')
  const used = new Set<number>()
  // Draws again until the number is new within this document. If the generator returns 7, 7 and 9,
  // the first two endpoints get 7 and 9. The generator must be able to return fresh numbers, or
  // the loop doesn't end.
  const createUuid = (node: FlowNode): string => {
    let number = generateNumber()
    while (used.has(number)) number = generateNumber()
    used.add(number)
    return buildEndpointUuid(getStoredNodeKind(node), node.id, number)
  }
  // All inputs get their ids before any output is built, because an output may lead to a node that
  // comes later in the list. A node without connections gets an input only if its stored version
  // had an open one; an empty label counts too.
  const inputs = new Map(
    nodes
      .filter(node => edgesByTarget.has(node.id) || node.data.storedParts?.openInput !== undefined)
      .map(node => [node.id, createUuid(node)]),
  )

  const nodesByKind: Record<string, RoutingNode[]> = {}
  // Both names refer to the same object. `nodesByKind` has the narrower type, so that the loop can
  // push into its arrays without checking for a single node.
  const routing: SwitchboardRouting = { nodes: nodesByKind }
  for (const node of nodes) {
    const stored = createRoutingNode(node, messagingGroups, {
      sources: createSourceEndpoints(node, edgesBySource.get(node.id) ?? [], inputs, createUuid),
      targets: createTargetEndpoints(node, inputs.get(node.id), edgesByTarget.get(node.id)),
    })
    if (node.type === 'start') routing.nodes.start_node = stored
    else {
      nodesByKind[stored.kind] ??= []
      nodesByKind[stored.kind]?.push(stored)
    }
  }
  // Needs the finished outputs of all nodes, so it can't move into the loop above.
  setSourceUuids(routing)
  // Kinds without nodes are stored as empty arrays. The start node is skipped because it isn't an
  // array; a drawing without one has no `start_node` entry.
  for (const kind of ROUTING_KIND_ORDER) if (kind !== 'start_node') routing.nodes[kind] ??= []
  return routing
}

/**
 * The `flat` call turns a single node into an array of one, leaves an array as it is, and makes a
 * missing kind an empty array.
 */
export function getRoutingNodesOfKind({ nodes }: SwitchboardRouting, kind: string): RoutingNode[] {
  return [nodes[kind] ?? []].flat()
}

function createRoutingNode(
  node: FlowNode,
  messagingGroups: readonly TextSenderGroup[],
  { sources, targets }: { sources: RoutingEndpoint[]; targets: RoutingEndpoint[] },
): RoutingNode {
  const kind = getStoredNodeKind(node)
  const isStart = node.type === 'start'
  // Stored sizes are kept, so that saving doesn't resize nodes. Only nodes without a stored size
  // get these defaults.
  const { width = '220px', height = isStart ? '50px' : '121.81922px' } = node.data.storedParts ?? {}
  // The placeholder `[{}]` replaces an empty list only for the outputs of terminal kinds and the
  // input of the start node. Other nodes keep a plain empty array. Settings of unknown nodes are
  // passed on unconverted.
  return {
    id: isStart ? kind : toStoredNodeId(node.id),
    kind,
    top: `${node.position.y}px`,
    left: `${node.position.x}px`,
    width,
    height,
    endpoints: {
      sources: sources.length === 0 && TERMINAL_NODE_KINDS.includes(kind) ? [{}] : sources,
      targets: targets.length === 0 && isStart ? [{}] : targets,
    },
    ...(!isStart && {
      html: node.type === 'unknown' ? node.data.settings : toStoredNodeSettings(node, messagingGroups),
    }),
  }
}

/**
 * `handle` is what edges refer to in `sourceHandle`, and `label` is what gets stored. A null
 * handle matches the edges that name no output.
 */
interface Output {
  handle: string | null
  anchor: NodeHandlePosition
  label: string
  isOption?: boolean
  /** Whether the output is stored even without a connection. */
  isAlwaysStored?: boolean
}

function createSourceEndpoints(
  node: FlowNode,
  edges: readonly FlowEdge[],
  inputs: ReadonlyMap<string, string>,
  createUuid: (node: FlowNode) => string,
): RoutingEndpoint[] {
  const { outputs: order = [], openOutputs = [] } = node.data.storedParts ?? {}
  const endpoints = listOutputs(node, edges).flatMap(output => {
    const { handle, anchor, label, isOption = false, isAlwaysStored = false } = output
    // One entry for each connection of this output.
    const targets: (string | null)[] = edges
      .filter(({ sourceHandle }) => sourceHandle === handle)
      .map(({ target }) => inputs.get(target) ?? null)
    // Without connections, an option still gets one endpoint with the target null. The "Drag"
    // output gets none, unless it was stored open before.
    if (targets.length === 0 && (isAlwaysStored || openOutputs.includes(label))) targets.push(null)
    return targets.map(
      (target_uuid): RoutingEndpoint => ({
        anchor,
        is_source: true,
        uuid: isOption && handle ? toNodeOptionEndpointUuid(handle) : createUuid(node),
        target_uuid,
        my_label: label,
        ...(isOption && handle && { option_id: handle }),
      }),
    )
  })
  // New outputs follow those that were already stored.
  const getOrder = ({ option_id, my_label }: RoutingEndpoint) => {
    // The stored order lists option ids for options and labels for other outputs. With the order
    // b, a and the endpoints a, b, c, the ranks are 1, 0 and 2, which gives b, a, c. Unlisted
    // outputs share the last rank and keep their sequence, because the sort is stable.
    const index = order.indexOf(option_id ?? my_label)
    return index === -1 ? order.length : index
  }
  return endpoints.sort((one, other) => getOrder(one) - getOrder(other))
}

/** The output of nodes whose outputs have no names. */
export const DEFAULT_OUTPUT_DEFINITION: Output = { handle: null, anchor: 'Right', label: 'Drag' }

/** Returns the label of the output "Invalid". Where the stored node has only one output, it may have another label. */
export function getDialByNameNodeOutputLabel({
  outputs = [],
  openOutputs = [],
}: StoredNodeParts = {}): string {
  // The set merges repeated labels, so X, X counts as one output and its label is kept. With X, Y,
  // with no outputs, or if X is also an open output, the fixed label applies.
  const [label, ...others] = new Set(outputs)
  const isOnlyOutput = label !== undefined && others.length === 0 && !openOutputs.includes(label)
  return isOnlyOutput ? label : DIAL_BY_NAME_FIXED_HANDLE.label
}

function listOutputs(node: FlowNode, edges: readonly FlowEdge[]): Output[] {
  const kind = getStoredNodeKind(node)
  // Outputs known from the node itself, in the sequence that new ones are stored in. The default
  // output comes last and takes the edges without a handle.
  const named: Output[] = [
    ...getNodeOptionOutputs(node).map(({ id }) => ({
      ...DEFAULT_OUTPUT_DEFINITION,
      handle: id,
      isOption: true,
      isAlwaysStored: true,
    })),
    ...getFixedNodeHandles(kind).map(fixed => ({ ...fixed, isAlwaysStored: true })),
    ...(node.type === 'dial_by_name'
      ? [{ ...DIAL_BY_NAME_FIXED_HANDLE, label: getDialByNameNodeOutputLabel(node.data.storedParts) }]
      : []),
    DEFAULT_OUTPUT_DEFINITION,
  ]
  // Documents of other versions may have other outputs. The outputs of removed options are left out.
  const others = edges
    .map(({ sourceHandle }) => sourceHandle)
    .filter(handle => handle && !named.some(output => output.handle === handle))
    .filter(handle => !(OPTION_KINDS.includes(kind) && handle?.includes('_option-')))
  // The set matters: two edges from the same extra handle would otherwise list it twice, and each
  // copy would collect both edges, giving four endpoints instead of two.
  return [
    ...named,
    ...[...new Set(others)].map(label => ({
      ...DEFAULT_OUTPUT_DEFINITION,
      handle: label,
      label: label ?? '',
    })),
  ]
}

function createTargetEndpoints(
  node: FlowNode,
  uuid: string | undefined,
  edges: readonly FlowEdge[] | undefined,
): RoutingEndpoint[] {
  if (!uuid) return []
  // The first edge with a label that isn't empty wins, then the label of the stored open input.
  // `source_uuid` stays null until `setSourceUuids` runs.
  const label = edges?.find(edge => edge.label)?.label ?? node.data.storedParts?.openInput ?? 'Drop'
  return [{ anchor: 'Left', is_source: false, uuid, source_uuid: null, my_label: label }]
}

/** Stores in each input the first output that leads to it. */
function setSourceUuids(routing: SwitchboardRouting): void {
  const all = Object.values(routing.nodes).flat()
  const sources = new Map<string, string>()
  for (const { endpoints } of all) {
    for (const { uuid, target_uuid } of endpoints.sources) {
      // "First" follows the order of kinds in the document, then of nodes and their outputs. The
      // check for `uuid` skips the empty placeholder objects.
      if (target_uuid && uuid && !sources.has(target_uuid)) sources.set(target_uuid, uuid)
    }
  }
  for (const { endpoints } of all) {
    for (const input of endpoints.targets) {
      // Changes the endpoints in place. An input that no output leads to keeps null, and
      // placeholders stay empty.
      if (input.uuid) input.source_uuid = sources.get(input.uuid) ?? null
    }
  }
}
