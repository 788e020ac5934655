// Indexes the connections and names of a flow, so that each node can look up its own.
import { type FlowData, type FlowEdge, getStoredNodeKind } from '../flow/flow'

export interface FlowIndex {
  /** Returns the connection of an output, or the first one if it has several. */
  findEdge: (nodeId: string, handle: string | null) => FlowEdge | undefined
  isReached: (nodeId: string) => boolean
  /** Returns the number of a node among those of the same type, or `undefined` if it is the only one. */
  findNumber: (nodeId: string) => number | undefined
}

export function createFlowIndex({ nodes, edges }: FlowData): FlowIndex {
  const edgesByOutput = new Map<string, FlowEdge>()
  for (const edge of edges.toReversed()) edgesByOutput.set(getOutputKey(edge.source, edge.sourceHandle), edge)
  const connectedNodeIds = new Set(edges.map(({ target }) => target))

  const idsByKind = new Map<string, string[]>()
  for (const node of nodes) {
    const kind = getStoredNodeKind(node)
    const ids = idsByKind.get(kind)
    if (ids) ids.push(node.id)
    else idsByKind.set(kind, [node.id])
  }
  const numbers = new Map<string, number>()
  for (const ids of idsByKind.values()) {
    if (ids.length > 1) ids.forEach((id, index) => void numbers.set(id, index + 1))
  }
  return {
    findEdge: (nodeId, handle) => edgesByOutput.get(getOutputKey(nodeId, handle)),
    isReached: nodeId => connectedNodeIds.has(nodeId),
    findNumber: nodeId => numbers.get(nodeId),
  }
}

function getOutputKey(nodeId: string, handle: string | null): string {
  return `${nodeId} ${handle ?? ''}`
}
