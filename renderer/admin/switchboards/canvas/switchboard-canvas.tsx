/*
 * Draws the flow of a switchboard with React Flow and turns what the user does there into calls to
 * the `drawing` store. Nodes and edges are read from that store, and each change goes back to it,
 * so the component itself keeps only view state: zoom, the open dialogs and the node added last.
 * The nodes receive the store and the shared `connect` and deletion callbacks through
 * `FlowEditorContext`. Effects fit the view once, move the focus to invalid or new nodes, and
 * listen for the click that places a pending node.
 */
import {
  Background,
  Controls,
  type NodeProps,
  type NodeTypes,
  ReactFlow,
  type ReactFlowProps,
  useNodesInitialized,
  useReactFlow,
} from '@xyflow/react'
import '@xyflow/react/dist/base.css'
import { memo, useEffect, useEffectEvent, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import { useTranslation } from 'react-i18next'
import { showInfoToast, showWarningToast } from '@/core/announcements/toasts'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import type { CanvasEdge, CanvasNode, SwitchboardDrawingStore } from '../drawing/switchboard-drawing-store'
import type { FlowNode } from '../flow/flow'
import type { KnownNodeType } from '../flow/node-types'
import { FlowEditorContext, type FlowEditorContextValue } from '../nodes/flow-editor-context'
import { FlowNodeView } from '../nodes/flow-node-view'
import { formatNodeType } from '../nodes/node-names'
import styles from './switchboard-canvas.module.css'

interface SwitchboardCanvasProps {
  drawing: SwitchboardDrawingStore
  pbxId: number
  isReadOnly: boolean
  /** The type of the node that the next click adds. */
  pendingType: KnownNodeType | undefined
  onAddingEnd: () => void
}

/**
 * Kept outside of the component, because React Flow expects the same object in every render. It
 * selects the component whose key equals the `type` of a node.
 */
const NODE_TYPES: NodeTypes = { node: CanvasNodeView }
/**
 * The zoom limit of 1 keeps a small flow from being enlarged when it is fitted.
 */
const FIT_VIEW_OPTIONS = { padding: '8%', maxZoom: 1 } as const
/**
 * Widens the invisible strip along a connection that reacts to the pointer, since the line itself
 * is hard to hit.
 */
const DEFAULT_EDGE_OPTIONS = { interactionWidth: 36 }
const HIGHLIGHT_MS = 2_000
/** Below this zoom, the content of nodes is too small to read. */
const LEGIBLE_ZOOM = 0.2
/**
 * Must stay above `LEGIBLE_ZOOM`, so that moving to a node at this zoom shows its fields again.
 */
const READING_ZOOM = 0.75
/** The distance of a new node from the right edge, as a share of the canvas's width. */
const NEW_NODE_FROM_RIGHT = 0.1
/** The distance of a new node from the top edge, in pixels. */
const NEW_NODE_FROM_TOP = 240

export function SwitchboardCanvas({
  drawing,
  pbxId,
  isReadOnly,
  pendingType,
  onAddingEnd,
}: SwitchboardCanvasProps) {
  const { t } = useTranslation()
  const frame = useRef<HTMLDivElement>(null)
  // React compares the snapshots by identity, so the store has to replace its arrays on a change
  // instead of modifying them.
  const nodes = useSyncExternalStore(drawing.watch, () => drawing.nodes)
  const edges = useSyncExternalStore(drawing.watch, () => drawing.edges)
  const { screenToFlowPosition, fitView, setCenter, getZoom } = useReactFlow()
  const [isZoomedOut, setIsZoomedOut] = useState(false)
  const isMeasured = useNodesInitialized()
  const wasFitted = useRef(false)
  useEffect(() => {
    // The view is fitted only once, although nodes that are added later are measured too.
    if (isMeasured && !wasFitted.current) void fitView(FIT_VIEW_OPTIONS)
    // Once true, it stays true, even when `isMeasured` turns false for a while because a new node
    // has no size yet.
    wasFitted.current ||= isMeasured
  }, [isMeasured, fitView])
  // After a rejected save, the focus moves to the first node with an error.
  const invalidNode = nodes.find(({ data }) => data.node.data.validationErrors)
  // The effect below depends on this object, so another errors object moves the focus again, even
  // if the same node is invalid.
  const errors = invalidNode?.data.node.data.validationErrors
  // An effect event, so that it reads the latest nodes and zoom without making the effects run
  // again whenever those change.
  const focusNode = useEffectEvent(async (id: string | undefined, hasErrors = false) => {
    const position = nodes.find(node => node.id === id)?.position
    // Also ends here if no node was added or none is invalid, as the id is then undefined.
    if (!position || !frame.current) return
    // Looked up anew at each call, because React Flow renders only visible nodes: the element may
    // not exist until the view has moved.
    const findElement = () => frame.current?.querySelector<HTMLElement>(`[data-id="${id}"]`)
    const box = findElement()?.getBoundingClientRect()
    // A node with an error must be fully visible. For a new one the center is enough, to move the view less.
    const visibleBox = hasErrors ? box : box && new DOMRect(box.x + box.width / 2, box.y + box.height / 2)
    // A node that isn't rendered has no box and counts as outside. In a frame from 0 to 1000, a
    // node from 900 to 1100 has its center at 1000, so the view stays for a new node but moves for
    // one with errors.
    if (isZoomedOut || !isWithin(visibleBox, frame.current.getBoundingClientRect())) {
      const zoom = isZoomedOut ? READING_ZOOM : getZoom()
      // `nodeOrigin` makes the position of a node its center, so no half width or height has to be
      // added here.
      await setCenter(position.x, position.y, { zoom })
    }
    // Waits for the next frame, so that a node that was outside the view can be rendered first.
    requestAnimationFrame(() => {
      const node = findElement()
      // The fields may still be hidden because of the former zoom, so the node gets the focus first.
      node?.focus({ preventScroll: true })
      if (hasErrors) findInvalidField(node)?.focus({ preventScroll: true })
    })
  })
  const focusInvalidNode = useEffectEvent(() => focusNode(invalidNode?.id, true))
  useEffect(() => {
    if (errors) void focusInvalidNode()
  }, [errors])
  const [addedId, setAddedId] = useState<string>()
  const isPlacing = useSyncExternalStore(drawing.watch, () => drawing.isPlacing)
  useEffect(() => {
    // While the node is being placed, its position may still change, so the focus waits until
    // `isPlacing` is false.
    if (!isPlacing) void focusNode(addedId)
  }, [addedId, isPlacing])
  const [nodeToDelete, setNodeToDelete] = useState<FlowNode>()
  const [edgeToDelete, setEdgeToDelete] = useState<string>()

  useEffect(() => {
    if (!pendingType) return
    // Listens on the document in the capture phase, so it handles the click before the element
    // under the pointer does, and stops it there. A click outside the canvas adds the node as
    // well, at the default position.
    const addNode = (event: MouseEvent) => {
      event.preventDefault()
      event.stopPropagation()
      const { left, right, top, bottom, width } = frame.current?.getBoundingClientRect() ?? new DOMRect()
      const { target, detail, clientX, clientY } = event
      // If a key caused the click, `detail` is 0 and the event has no position.
      const isOnCanvas = detail > 0 && target instanceof Node && frame.current?.contains(target)
      // Both alternatives are in screen pixels. For a frame from 0 to 1000 with its top at 100,
      // the default is x = 1000 − 100 = 900 and y = 100 + 240 = 340.
      const preferredPosition = screenToFlowPosition(
        isOnCanvas
          ? { x: clientX, y: clientY }
          : { x: right - width * NEW_NODE_FROM_RIGHT, y: top + NEW_NODE_FROM_TOP },
      )
      // The visible area is passed on as center and size in flow units. Corners at (−600, −400)
      // and (600, 400) give the center (0, 0), a width of 1200 and a height of 800.
      const start = screenToFlowPosition({ x: left, y: top })
      const end = screenToFlowPosition({ x: right, y: bottom })
      const id = drawing.add(pendingType, preferredPosition, {
        x: (start.x + end.x) / 2,
        y: (start.y + end.y) / 2,
        width: end.x - start.x,
        height: end.y - start.y,
      })
      setAddedId(id)
      // Adding ends when the parent clears `pendingType` in response; the cleanup below then
      // removes the Escape listener too.
      onAddingEnd()
    }
    const cancelOnEscape = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return
      // Escape would also close the administration.
      event.stopPropagation()
      onAddingEnd()
    }
    document.addEventListener('click', addNode, { capture: true, once: true })
    window.addEventListener('keydown', cancelOnEscape, { capture: true })
    return () => {
      // The capture flag must match the one used for adding, or the listener would not be found
      // and would remain.
      document.removeEventListener('click', addNode, { capture: true })
      window.removeEventListener('keydown', cancelOnEscape, { capture: true })
    }
  }, [pendingType, drawing, screenToFlowPosition, onAddingEnd])

  const editorContext = useMemo(() => {
    // Used for connections drawn on the canvas and offered to the nodes through the context, so
    // both give the same messages. `moved` is the connection being replaced, if the user dragged
    // an existing one.
    const connect: FlowEditorContextValue['connect'] = (connection, moved) => {
      const connectionError = drawing.connect(connection, moved)
      if (connectionError) {
        const message = t('switchboard.edit.canvas.validationToastTitle')
        showWarningToast({
          message,
          description: t(`switchboard.edit.canvas.refused.${connectionError.reason}`),
        })
        const edgeId = connectionError.edge?.id
        // A refusal that isn't caused by another connection has nothing to highlight, so the
        // message is all the user gets.
        if (!edgeId) return
        drawing.highlightEdge(edgeId, true)
        setTimeout(() => drawing.highlightEdge(edgeId, false), HIGHLIGHT_MS)
      } else if (connection.source === connection.target && connection.sourceHandle?.includes('_option-')) {
        // The connection has been made. This only informs the user that an option leads back to
        // its own node.
        showInfoToast({
          message: t('switchboard.edit.canvas.loopTitle'),
          description: t('switchboard.edit.canvas.loopDescription'),
        })
      }
    }
    return { drawing, pbxId, isReadOnly, confirmDeletion: setNodeToDelete, connect }
  }, [drawing, pbxId, isReadOnly, t])

  // Memoized, because new handlers would render all connections again in each frame of a drag.
  const handlers = useMemo<ReactFlowProps<CanvasNode, CanvasEdge>>(
    () => ({
      onNodesChange: changes => drawing.applyNodeChanges(changes),
      onEdgesChange: changes => drawing.applyEdgeChanges(changes),
      // The default turns an undefined handle into `null`, the value that stands for an output
      // without an id.
      onConnect: ({ source, target, sourceHandle = null }) =>
        editorContext.connect({ source, target, sourceHandle }),
      onReconnect: ({ data }, { source, target, sourceHandle = null }) =>
        editorContext.connect({ source, target, sourceHandle }, data?.edge),
      onEdgeClick: (_event, { id }) => !isReadOnly && setEdgeToDelete(id),
      onEdgeMouseEnter: (_event, edge) => highlightEnds(frame.current, edge),
      onEdgeMouseLeave: () => highlightEnds(frame.current),
      // Runs for each movement of the view, but React renders again only when the boolean flips:
      // 0.19 is zoomed out, 0.2 is not.
      onMove: (_event, { zoom }) => setIsZoomedOut(zoom < LEGIBLE_ZOOM),
    }),
    [drawing, editorContext, isReadOnly],
  )
  const descriptions = useMemo(
    () => ({
      'node.a11yDescription.default': t('switchboard.edit.canvas.moveByKeys'),
      'node.a11yDescription.ariaLiveMessage': ({ x, y }: { x: number; y: number }) =>
        t('switchboard.edit.canvas.movedTo', { x, y }),
      'controls.zoomIn.ariaLabel': t('switchboard.edit.canvas.zoomIn'),
      'controls.zoomOut.ariaLabel': t('switchboard.edit.canvas.zoomOut'),
      'controls.fitView.ariaLabel': t('switchboard.edit.canvas.showAll'),
    }),
    [t],
  )
  // After a deletion, the element that opened the dialog may be gone, so the first rendered node
  // receives the focus.
  const findFirstNode = () => frame.current?.querySelector<HTMLElement>('.react-flow__node') ?? null

  return (
    <FlowEditorContext value={editorContext}>
      <div
        ref={frame}
        className={styles.canvas}
        data-adding={pendingType !== undefined}
        data-far={isZoomedOut}
      >
        <ReactFlow<CanvasNode, CanvasEdge>
          nodes={nodes}
          edges={edges}
          nodeTypes={NODE_TYPES}
          {...handlers}
          nodesDraggable={!isReadOnly}
          nodesConnectable={!isReadOnly}
          edgesReconnectable={!isReadOnly}
          // Keyboard users change connections with a field at each output instead.
          edgesFocusable={false}
          elementsSelectable={!isReadOnly}
          deleteKeyCode={null}
          nodeOrigin={[0.5, 0.5]}
          minZoom={0.05}
          fitView
          fitViewOptions={FIT_VIEW_OPTIONS}
          onlyRenderVisibleElements
          defaultEdgeOptions={DEFAULT_EDGE_OPTIONS}
          ariaLabelConfig={descriptions}
        >
          <Background gap={20} />
          <Controls showInteractive={false} />
        </ReactFlow>
      </div>
      <ConfirmDialog
        open={nodeToDelete !== undefined}
        isDestructive
        title={t('switchboard.dialogs.deleteNode.title')}
        message={
          nodeToDelete &&
          t('switchboard.dialogs.deleteNode.bodyWithLabel', { label: formatNodeType(t, nodeToDelete) })
        }
        confirmLabel={t('switchboard.dialogs.deleteNode.confirm')}
        cancelLabel={t('switchboard.dialogs.deleteNode.cancel')}
        finalFocusEl={findFirstNode}
        onClose={() => setNodeToDelete(undefined)}
        onConfirm={() => {
          if (nodeToDelete) drawing.remove(nodeToDelete.id)
          setNodeToDelete(undefined)
        }}
      >
        <p>{t('switchboard.dialogs.deleteNode.warning')}</p>
      </ConfirmDialog>
      <ConfirmDialog
        open={edgeToDelete !== undefined}
        isDestructive
        title={t('switchboard.dialogs.deleteEdge.title')}
        message={t('switchboard.dialogs.deleteEdge.body')}
        confirmLabel={t('switchboard.dialogs.deleteEdge.confirm')}
        cancelLabel={t('switchboard.dialogs.deleteEdge.cancel')}
        finalFocusEl={findFirstNode}
        onClose={() => setEdgeToDelete(undefined)}
        onConfirm={() => {
          if (edgeToDelete) drawing.disconnect(edgeToDelete)
          setEdgeToDelete(undefined)
        }}
      >
        <p>{t('switchboard.dialogs.deleteEdge.warning')}</p>
      </ConfirmDialog>
    </FlowEditorContext>
  )
}

/**
 * Touching edges count as inside. A missing rectangle doesn't, which makes `focusNode` move the
 * view to nodes that aren't rendered.
 */
function isWithin(inner: DOMRect | undefined, outer: DOMRect): boolean {
  return (
    inner !== undefined &&
    inner.left >= outer.left &&
    inner.right <= outer.right &&
    inner.top >= outer.top &&
    inner.bottom <= outer.bottom
  )
}

/** Returns the first invalid field, or else the button that shows hidden fields, or else the node. */
function findInvalidField(node: HTMLElement | null | undefined): HTMLElement | null | undefined {
  return (
    node?.querySelector<HTMLElement>('[aria-invalid="true"]') ??
    node?.querySelector('fieldset button') ??
    node
  )
}

/** Highlights only the ends of `edge`, if any. Bypasses React, because the pointer may cross many connections. */
function highlightEnds(frame: HTMLElement | null, edge?: CanvasEdge): void {
  // Sets or clears the attribute on every handle in one pass, so the ends of the previous
  // connection need no separate reset. Without `edge`, none matches and all are cleared.
  for (const handle of frame?.querySelectorAll<HTMLElement>('.react-flow__handle') ?? []) {
    // A handle without an id has no such attribute; the default makes it comparable with the
    // `null` of the edge.
    const { nodeid, handleid = null } = handle.dataset
    const isSource = nodeid === edge?.source && handleid === (edge?.sourceHandle ?? null)
    const isTarget = nodeid === edge?.target && handle.classList.contains('target')
    handle.toggleAttribute('data-lit', isSource || isTarget)
  }
}

/**
 * React Flow passes new props, such as the position, during a drag. Handing on only `data.node`
 * lets the memoized view skip those renders.
 */
function CanvasNodeView({ data }: NodeProps<CanvasNode>) {
  return <MemoizedNodeView node={data.node} />
}

/** Memoized, so that dragging a node doesn't render its fields again. */
const MemoizedNodeView = memo(FlowNodeView)
