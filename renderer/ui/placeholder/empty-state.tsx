import type { ReactNode } from 'react'
import { Placeholder, type PlaceholderVariant } from './placeholder'

interface EmptyStateProps {
  layout?: PlaceholderVariant
  icon?: ReactNode
  title?: ReactNode
  description?: ReactNode
  action?: ReactNode
}

export function EmptyState({ layout, ...content }: EmptyStateProps) {
  return <Placeholder layout={layout} tone="info" {...content} />
}
