import { isValidElement, type ReactNode } from 'react'

/** The plain text of what a component is given to show. */
export function getNodeText(node: ReactNode): string {
  if (node === null || node === undefined || typeof node === 'boolean') return ''
  if (Array.isArray(node)) return node.map(getNodeText).filter(Boolean).join(' ')
  if (isValidElement<{ primaryText?: ReactNode; children?: ReactNode }>(node)) {
    return getNodeText(node.props.primaryText ?? node.props.children)
  }
  return String(node)
}
