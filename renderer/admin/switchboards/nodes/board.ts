// The context that all nodes on the canvas share.
import { createContext, useContext, useSyncExternalStore } from 'react'
import type { FlowOverview } from '../drawing/flow-overview'
import type { SwitchboardDrawing } from '../drawing/switchboard-drawing'
import type { FlowEdge, FlowNode, NodeOf, NodeSettings } from '../flow/flow'
import type { KnownNodeType } from '../flow/node-types'

export interface Board {
  drawing: SwitchboardDrawing
  pbxId: number
  /** Whether the switchboard can be viewed but not changed. */
  isReadOnly: boolean
  askToDelete: (node: FlowNode) => void
  /** Connects two nodes, or shows the user why that isn't allowed. */
  connect: (connection: Pick<FlowEdge, 'source' | 'target' | 'sourceHandle'>, moved?: FlowEdge) => void
}

export const BoardContext = createContext<Board | undefined>(undefined)

export function useBoard(): Board {
  const board = useContext(BoardContext)
  if (!board) throw new Error('A node stands outside of a switchboard.')
  return board
}

/** Returns a value from the overview. The component renders again only when this value changes. */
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
