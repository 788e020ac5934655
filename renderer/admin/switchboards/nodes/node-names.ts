import type { TFunction } from 'i18next'
import type { FlowNode } from '../flow/flow'

/** By its type; one of a kind that this version doesn't know, by the word that the document has for it. */
export function describeNode(t: TFunction, node: FlowNode): string {
  if (node.type !== 'unknown') return t(`switchboard.nodeLabels.${node.type}`)
  return toReadable(node.data.kind) || t('switchboard.nodes.defaultLabel')
}

/** Several of a kind are told apart by their numbers. */
export function nameNode(t: TFunction, node: FlowNode, number: number | undefined): string {
  return number === undefined ? describeNode(t, node) : `${describeNode(t, node)} ${number}`
}

/** "ring_during_wait" and "ringDuringWait" both read "Ring During Wait". */
export function toReadable(name: string): string {
  return name
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .split(/[_\s]+/)
    .map(word => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ')
}
