// The nodes and connections on the canvas, and how they may change. The store doesn't depend on React.
import type { Edge, EdgeChangeset, Node, NodeChangeset } from '@xyflow/react'
import { type NodeConnectionError, validateConnection } from '../flow/connection-rules'
import { createFlowEdge, EMPTY_FLOW, type FlowData, type FlowEdge, type FlowNode } from '../flow/flow'
import { createFlowNode, getNodeOptionOutputs } from '../flow/node-settings'
import type { KnownNodeType } from '../flow/node-types'
import { createFlowIndex, type FlowIndex } from './flow-index'
import { type CenteredRectangle, findFreeNodePosition, type Point } from './free-position'

export type CanvasNode = Node<{ node: FlowNode }, 'node'>
export type CanvasEdge = Edge<{ edge: FlowEdge }>

type Connection = Pick<FlowEdge, 'source' | 'target' | 'sourceHandle'>

interface AddedNode {
  id: string
  preferredPosition: Point
  area: CenteredRectangle | undefined
}

export class SwitchboardDrawingStore {
  nodes: CanvasNode[] = []
  edges: CanvasEdge[] = []
  /** Replaced by a new object whenever something changes that would be stored. */
  flow: FlowData = EMPTY_FLOW
  flowIndex: FlowIndex = createFlowIndex(EMPTY_FLOW)
  readonly #watchers = new Set<() => void>()
  #added: AddedNode | undefined

  constructor(flow: FlowData) {
    this.load(flow)
  }

  readonly watch = (watcher: () => void): (() => void) => {
    this.#watchers.add(watcher)
    return () => this.#watchers.delete(watcher)
  }

  /** Replaces the whole drawing. */
  load(flow: FlowData): void {
    this.nodes = flow.nodes.map(node => ({ ...toCanvasNode(node), ...TYPICAL_SIZE }))
    this.edges = flow.edges.map(toCanvasEdge)
    this.#updateFlow()
  }

  /** During a drag, only the position on the canvas changes. `flow` is updated when the drag ends. */
  applyNodeChanges(changes: NodeChangeset<CanvasNode>): void {
    this.nodes = changes.applyTo(this.nodes)
    const added = this.#added
    if (added && changes.getByType('dimensions').some(({ id }) => id === added.id)) {
      this.#added = undefined
      this.#positionNode(added)
    }
    const isMoved = changes.getByType('position').some(({ position, dragging }) => position && !dragging)
    if (isMoved) this.commitPositions()
    else this.#notify()
  }

  applyEdgeChanges(changes: EdgeChangeset<CanvasEdge>): void {
    this.edges = changes.applyTo(this.edges)
    this.#notify()
  }

  commitPositions(): void {
    this.nodes = this.nodes.map(canvasNode => {
      const { node } = canvasNode.data
      const { x, y } = canvasNode.position
      if (node.position.x === x && node.position.y === y) return canvasNode
      return { ...canvasNode, data: { node: { ...node, position: { x, y } } } }
    })
    this.#updateFlow()
  }

  /** Changes settings of a node. Removes all errors, because the next save checks the flow again. */
  change(id: string, settings: object): void {
    const options = this.#getOptionIds(id)
    this.nodes = this.nodes.map(canvasNode => {
      const { node } = canvasNode.data
      if (node.id !== id && !node.data.validationErrors) return canvasNode
      const { validationErrors: _, ...data } = node.data
      return withNode(canvasNode, setData(node, node.id === id ? { ...data, ...settings } : data))
    })
    const remainingOptions = this.#getOptionIds(id)
    const removed = options.filter(option => !remainingOptions.includes(option))
    this.edges = this.edges.filter(
      ({ source, sourceHandle }) => source !== id || !sourceHandle || !removed.includes(sourceHandle),
    )
    this.#updateFlow()
  }

  /** Sets the errors of nodes: for each node id, a message for each invalid field. */
  setErrors(errors: ReadonlyMap<string, Record<string, string>>): void {
    this.nodes = this.nodes.map(canvasNode => {
      const { node } = canvasNode.data
      const validationErrors = errors.get(node.id)
      if (!validationErrors) return canvasNode
      // A minimized text message node hides its fields, so it is opened to show the errors.
      const opened = node.type === 'sms_notification' && { minimized: false }
      return withNode(canvasNode, setData(node, { ...node.data, ...opened, validationErrors }))
    })
    this.#updateFlow()
  }

  /** Whether the size of the node that was added last is unknown. Its position may still change. */
  get isPlacing(): boolean {
    return this.#added !== undefined
  }

  /** Adds a node beside the others, as near as possible to `preferredPosition`, and returns its id. */
  add(type: KnownNodeType, preferredPosition: Point, area?: CenteredRectangle): string {
    let number = Date.now()
    while (this.nodes.some(({ id }) => id.endsWith(`-${number}`))) number++
    const id = type === 'start' ? type : `${type}-${number}`
    this.nodes = [...this.nodes, toCanvasNode(createFlowNode(type, { id, position: preferredPosition }))]
    this.#added = { id, preferredPosition, area }
    this.#positionNode(this.#added)
    return id
  }

  /** Removes a node and its connections. */
  remove(id: string): void {
    this.nodes = this.nodes.filter(node => node.id !== id)
    this.edges = this.edges.filter(({ source, target }) => source !== id && target !== id)
    this.#updateFlow()
  }

  /**
   * Connects two nodes, or returns why that isn't allowed. The connection replaces `moved`, or else the only one from
   * the same output.
   */
  connect(connection: Connection, moved = this.#findOnlyEdge(connection)): NodeConnectionError | undefined {
    const connectionError = validateConnection(this.flow, connection, moved)
    if (connectionError) return connectionError
    const edge = createFlowEdge(connection)
    if (moved?.id === edge.id) return undefined
    this.edges = [...this.edges.filter(({ id }) => id !== moved?.id), toCanvasEdge(edge)]
    this.#updateFlow()
    return undefined
  }

  disconnect(edgeId: string): void {
    this.edges = this.edges.filter(({ id }) => id !== edgeId)
    this.#updateFlow()
  }

  /** Highlights a connection that prevents another one. */
  highlightEdge(edgeId: string, isHighlighted: boolean): void {
    this.edges = this.edges.map(edge =>
      edge.id === edgeId
        ? { ...edge, animated: isHighlighted, className: isHighlighted ? 'blocking' : '' }
        : edge,
    )
    this.#notify()
  }

  #positionNode({ id, preferredPosition, area }: AddedNode): void {
    const added = this.nodes.find(node => node.id === id)
    if (!added) return
    const others = this.nodes.filter(node => node !== added).map(toBox)
    const position = findFreeNodePosition({ ...toBox(added), ...preferredPosition }, others, area)
    this.nodes = this.nodes.map(node => (node === added ? { ...node, position } : node))
    this.commitPositions()
  }

  #findOnlyEdge({ source, sourceHandle }: Connection): FlowEdge | undefined {
    const edges = this.flow.edges.filter(edge => edge.source === source && edge.sourceHandle === sourceHandle)
    return edges.length === 1 ? edges[0] : undefined
  }

  #getOptionIds(nodeId: string): string[] {
    const node = this.nodes.find(({ id }) => id === nodeId)?.data.node
    return node ? getNodeOptionOutputs(node).map(({ id }) => id) : []
  }

  #updateFlow(): void {
    this.flow = {
      nodes: this.nodes.map(({ data }) => data.node),
      edges: this.edges.flatMap(({ data }) => data?.edge ?? []),
    }
    this.flowIndex = createFlowIndex(this.flow)
    this.#notify()
  }

  #notify(): void {
    for (const watcher of this.#watchers) watcher()
  }
}

/** The typical size of a node, used to fit the drawing into the view before its nodes are measured. */
const TYPICAL_SIZE = { initialWidth: 240, initialHeight: 220 }

function toBox({ position, measured }: CanvasNode): CenteredRectangle {
  const { initialWidth, initialHeight } = TYPICAL_SIZE
  return { ...position, width: measured?.width ?? initialWidth, height: measured?.height ?? initialHeight }
}

function toCanvasNode(node: FlowNode): CanvasNode {
  return { id: node.id, type: 'node', position: node.position, data: { node } }
}

function toCanvasEdge(edge: FlowEdge): CanvasEdge {
  const { id, source, target, sourceHandle } = edge
  return { id, source, target, sourceHandle, data: { edge } }
}

function withNode(canvasNode: CanvasNode, node: FlowNode): CanvasNode {
  return { ...canvasNode, data: { node } }
}

function setData(node: FlowNode, data: object): FlowNode {
  return Object.assign({}, node, { data })
}
