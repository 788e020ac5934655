import type { ReactNode } from 'react'
import { Placeholder, type PlaceholderLayout } from './placeholder'

interface EmptyStateProps {
  layout?: PlaceholderLayout
  icon?: ReactNode
  title?: ReactNode
  description?: ReactNode
  action?: ReactNode
}

export function EmptyState({ layout, ...content }: EmptyStateProps) {
  return <Placeholder layout={layout} tone="info" {...content} />
}
