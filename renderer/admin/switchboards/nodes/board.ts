// What every node on the canvas can ask for.
import { createContext, useContext, useSyncExternalStore } from 'react'
import type { FlowOverview } from '../drawing/flow-overview'
import type { SwitchboardDrawing } from '../drawing/switchboard-drawing'
import type { FlowEdge, FlowNode, NodeOf, NodeSettings } from '../flow/flow'
import type { KnownNodeType } from '../flow/node-types'

export interface Board {
  drawing: SwitchboardDrawing
  pbxId: number
  /** What can only be looked at. */
  isReadOnly: boolean
  askToDelete: (node: FlowNode) => void
  /** Says why not, where a connection can't be made. */
  connect: (connection: Pick<FlowEdge, 'source' | 'target' | 'sourceHandle'>, moved?: FlowEdge) => void
}

export const BoardContext = createContext<Board | undefined>(undefined)

export function useBoard(): Board {
  const board = useContext(BoardContext)
  if (!board) throw new Error('A node stands outside of a switchboard.')
  return board
}

/** Draws the node anew only when this answer is another one. */
export function useOverview<Answer>(read: (overview: FlowOverview) => Answer): Answer {
  const { drawing } = useBoard()
  return useSyncExternalStore(drawing.watch, () => read(drawing.overview))
}

/** Changes some settings of the node and leaves the others. */
export function useSettings<Type extends KnownNodeType>(
  node: NodeOf<Type>,
): (settings: Partial<NodeSettings[Type]>) => void {
  const { drawing } = useBoard()
  return settings => drawing.change(node.id, settings)
}

export type NodeComponentProps<Type extends KnownNodeType> = { node: NodeOf<Type> }
