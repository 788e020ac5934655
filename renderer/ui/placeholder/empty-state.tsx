import type { ReactNode } from 'react'
import { Placeholder, type PlaceholderPlacement } from './placeholder'

interface EmptyStateProps {
  layout?: PlaceholderPlacement
  icon?: ReactNode
  title?: ReactNode
  description?: ReactNode
  action?: ReactNode
}

export function EmptyState({ layout, ...content }: EmptyStateProps) {
  return <Placeholder layout={layout} tone="info" {...content} />
}
