import { isValidElement, type ReactNode } from 'react'

/** Returns the plain text of a node. An element's `primaryText` prop takes precedence over its children. */
export function getNodeText(node: ReactNode): string {
  if (node === null || node === undefined || typeof node === 'boolean') return ''
  if (Array.isArray(node)) return node.map(getNodeText).filter(Boolean).join(' ')
  if (isValidElement<{ primaryText?: ReactNode; children?: ReactNode }>(node)) {
    return getNodeText(node.props.primaryText ?? node.props.children)
  }
  return String(node)
}
