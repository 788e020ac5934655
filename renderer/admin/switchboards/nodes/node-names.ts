import type { TFunction } from 'i18next'
import type { FlowNode } from '../flow/flow'

/** Returns the label of a node's type. For an unknown type, it is derived from the stored kind. */
export function formatNodeType(t: TFunction, node: FlowNode): string {
  if (node.type !== 'unknown') return t(`switchboard.nodeLabels.${node.type}`)
  return humanizeIdentifier(node.data.kind) || t('switchboard.nodes.defaultLabel')
}

/** Returns the label of a node, with a number if there are several of its type. */
export function formatNodeName(t: TFunction, node: FlowNode, number: number | undefined): string {
  return number === undefined ? formatNodeType(t, node) : `${formatNodeType(t, node)} ${number}`
}

/** Returns "Ring During Wait" for "ring_during_wait" and "ringDuringWait". */
export function humanizeIdentifier(name: string): string {
  return name
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .split(/[_\s]+/)
    .map(word => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
}
