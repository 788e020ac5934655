// The rules for connections: one per output, none to the start, and only auto attendants may lead to themselves.
import type { FlowData, FlowEdge } from './flow'

type NewConnection = Pick<FlowEdge, 'source' | 'target' | 'sourceHandle'>

export interface NodeConnectionError {
  reason: 'intoStart' | 'intoItself' | 'taken'
  /** The existing connection that prevents the new one. */
  edge?: FlowEdge
}

/** Returns why a connection isn't allowed, or `undefined` if it is. `moved` is the connection that it replaces. */
export function validateConnection(
  { nodes, edges }: FlowData,
  { source, target, sourceHandle }: NewConnection,
  moved?: FlowEdge,
): NodeConnectionError | undefined {
  const from = nodes.find(({ id }) => id === source)
  const to = nodes.find(({ id }) => id === target)
  if (!from || !to || to.type === 'start') return { reason: 'intoStart' }
  if (from === to && from.type !== 'auto_attendant') return { reason: 'intoItself' }
  const edge = edges.find(
    other => other !== moved && other.source === source && other.sourceHandle === sourceHandle,
  )
  return edge && { reason: 'taken', edge }
}
