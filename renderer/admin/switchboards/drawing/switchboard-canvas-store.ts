// The nodes and connections on the canvas, and how they may change. It doesn't depend on React.
import type { Edge, EdgeChangeset, Node, NodeChangeset } from '@xyflow/react'
import { type NodeConnectionError, validateConnection } from '../flow/connection-rules'
import { createFlowEdge, EMPTY_FLOW, type FlowData, type FlowEdge, type FlowNode } from '../flow/flow'
import { createFlowNode, getNodeOptions } from '../flow/node-settings'
import type { KnownNodeType } from '../flow/node-types'
import { createFlowIndex, type FlowIndex } from './flow-index'
import { type CenteredRectangle, findFreeNodePosition, type Point } from './free-position'

export type CanvasNode = Node<{ node: FlowNode }, 'node'>
export type CanvasEdge = Edge<{ edge: FlowEdge }>

type Connection = Pick<FlowEdge, 'source' | 'target' | 'sourceHandle'>

interface AddedNode {
  id: string
  wanted: Point
  area: CenteredRectangle | undefined
}

export class SwitchboardCanvasStore {
  nodes: CanvasNode[] = []
  edges: CanvasEdge[] = []
  /** Replaced by a new object whenever something changes that would be stored. */
  flow: FlowData = EMPTY_FLOW
  overview: FlowIndex = createFlowIndex(EMPTY_FLOW)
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
    this.nodes = flow.nodes.map(node => ({ ...toCanvasNode(node), ...USUAL_SIZE }))
    this.edges = flow.edges.map(toCanvasEdge)
    this.#settle()
  }

  /** During a drag, only the position on the canvas changes. `flow` is updated when the drag ends. */
  takeNodeChanges(changes: NodeChangeset<CanvasNode>): void {
    this.nodes = changes.applyTo(this.nodes)
    const added = this.#added
    if (added && changes.getByType('dimensions').some(({ id }) => id === added.id)) {
      this.#added = undefined
      this.#place(added)
    }
    const isMoved = changes.getByType('position').some(({ position, dragging }) => position && !dragging)
    if (isMoved) this.settleDrag()
    else this.#tell()
  }

  takeEdgeChanges(changes: EdgeChangeset<CanvasEdge>): void {
    this.edges = changes.applyTo(this.edges)
    this.#tell()
  }

  settleDrag(): void {
    this.nodes = this.nodes.map(canvasNode => {
      const { node } = canvasNode.data
      const { x, y } = canvasNode.position
      if (node.position.x === x && node.position.y === y) return canvasNode
      return { ...canvasNode, data: { node: { ...node, position: { x, y } } } }
    })
    this.#settle()
  }

  /** Changes settings of a node. Removes all errors, because the next save checks the flow again. */
  change(id: string, settings: object): void {
    const options = this.#listOptions(id)
    this.nodes = this.nodes.map(canvasNode => {
      const { node } = canvasNode.data
      if (node.id !== id && !node.data.validationErrors) return canvasNode
      const { validationErrors: _, ...data } = node.data
      return withNode(canvasNode, setData(node, node.id === id ? { ...data, ...settings } : data))
    })
    const left = this.#listOptions(id)
    const removed = options.filter(option => !left.includes(option))
    this.edges = this.edges.filter(
      ({ source, sourceHandle }) => source !== id || !sourceHandle || !removed.includes(sourceHandle),
    )
    this.#settle()
  }

  /** Sets the errors of each node by its id. They are grouped by field. */
  setErrors(errors: ReadonlyMap<string, Record<string, string>>): void {
    this.nodes = this.nodes.map(canvasNode => {
      const { node } = canvasNode.data
      const validationErrors = errors.get(node.id)
      if (!validationErrors) return canvasNode
      // A minimized text message node hides its fields, so it is opened to show the errors.
      const opened = node.type === 'sms_notification' && { minimized: false }
      return withNode(canvasNode, setData(node, { ...node.data, ...opened, validationErrors }))
    })
    this.#settle()
  }

  /** Whether the size of the node that was added last is unknown. Its position may still change. */
  get isPlacing(): boolean {
    return this.#added !== undefined
  }

  /** Adds a node beside the others, as near as possible to `wanted`, and returns its id. */
  add(type: KnownNodeType, wanted: Point, area?: CenteredRectangle): string {
    let number = Date.now()
    while (this.nodes.some(({ id }) => id.endsWith(`-${number}`))) number++
    const id = type === 'start' ? type : `${type}-${number}`
    this.nodes = [...this.nodes, toCanvasNode(createFlowNode(type, { id, position: wanted }))]
    this.#added = { id, wanted, area }
    this.#place(this.#added)
    return id
  }

  /** Removes a node and its connections. */
  remove(id: string): void {
    this.nodes = this.nodes.filter(node => node.id !== id)
    this.edges = this.edges.filter(({ source, target }) => source !== id && target !== id)
    this.#settle()
  }

  /** Connects two nodes. The connection replaces `moved`, or else the only one from the same output. */
  connect(connection: Connection, moved = this.#findOnlyEdge(connection)): NodeConnectionError | undefined {
    const refusal = validateConnection(this.flow, connection, moved)
    if (refusal) return refusal
    const edge = createFlowEdge(connection)
    if (moved?.id === edge.id) return undefined
    this.edges = [...this.edges.filter(({ id }) => id !== moved?.id), toCanvasEdge(edge)]
    this.#settle()
    return undefined
  }

  disconnect(edgeId: string): void {
    this.edges = this.edges.filter(({ id }) => id !== edgeId)
    this.#settle()
  }

  /** Highlights a connection that prevents another one. */
  mark(edgeId: string, isMarked: boolean): void {
    this.edges = this.edges.map(edge =>
      edge.id === edgeId ? { ...edge, animated: isMarked, className: isMarked ? 'refused' : '' } : edge,
    )
    this.#tell()
  }

  #place({ id, wanted, area }: AddedNode): void {
    const added = this.nodes.find(node => node.id === id)
    if (!added) return
    const others = this.nodes.filter(node => node !== added).map(toBox)
    const position = findFreeNodePosition({ ...toBox(added), ...wanted }, others, area)
    this.nodes = this.nodes.map(node => (node === added ? { ...node, position } : node))
    this.settleDrag()
  }

  #findOnlyEdge({ source, sourceHandle }: Connection): FlowEdge | undefined {
    const edges = this.flow.edges.filter(edge => edge.source === source && edge.sourceHandle === sourceHandle)
    return edges.length === 1 ? edges[0] : undefined
  }

  #listOptions(nodeId: string): string[] {
    const node = this.nodes.find(({ id }) => id === nodeId)?.data.node
    return node ? getNodeOptions(node).map(({ id }) => id) : []
  }

  #settle(): void {
    this.flow = {
      nodes: this.nodes.map(({ data }) => data.node),
      edges: this.edges.flatMap(({ data }) => data?.edge ?? []),
    }
    this.overview = createFlowIndex(this.flow)
    this.#tell()
  }

  #tell(): void {
    for (const watcher of this.#watchers) watcher()
  }
}

/** The typical size of a node, used to fit the drawing into the view before its nodes are measured. */
const USUAL_SIZE = { initialWidth: 240, initialHeight: 220 }

function toBox({ position, measured }: CanvasNode): CenteredRectangle {
  const { initialWidth, initialHeight } = USUAL_SIZE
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
