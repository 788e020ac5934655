import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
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
}

export function ErrorState({ layout, title, action, onRetry, retryLabel, ...content }: ErrorStateProps) {
  const { t } = useTranslation()
  const retry = onRetry && (
    <VantriButton variant={ButtonVariant.Default_200} size="sm" onClick={onRetry}>
      {retryLabel ?? t('errorState.retry')}
    </VantriButton>
  )
  return (
    <Placeholder
      layout={layout}
      tone="error"
      title={title ?? t('errorState.title', 'Error')}
      action={action ?? retry}
      {...content}
    />
  )
}
