import type { ReactNode } from 'react'
import { type TranslationFunction, translateText } from '@/core/texts/translate-text'
import { ButtonVariant, VantriButton } from '../button/vantri-button'
import { Placeholder, type PlaceholderPlacement } from './placeholder'

interface ErrorStateProps {
  layout?: PlaceholderPlacement
  icon?: ReactNode
  title?: ReactNode
  description?: ReactNode
  /** Replaces the "Try again" button. */
  action?: ReactNode
  onRetry?: () => void
  retryLabel?: string
  t?: TranslationFunction
}

export function ErrorState({ layout, title, action, onRetry, retryLabel, t, ...content }: ErrorStateProps) {
  const retry = onRetry && (
    <VantriButton variant={ButtonVariant.Default_200} size="sm" onClick={onRetry}>
      {retryLabel ?? translateText(t, 'errorState.retry', 'Try again')}
    </VantriButton>
  )
  return (
    <Placeholder
      layout={layout}
      tone="error"
      title={title ?? translateText(t, 'errorState.title', 'Error')}
      action={action ?? retry}
      {...content}
    />
  )
}
