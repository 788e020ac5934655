import { Component, type ErrorInfo, type ReactNode } from 'react'
import { captureException } from '@/core/logging/crash-reports'
import { appI18n } from '@/core/texts/app-i18n'
import { ErrorState } from '@/ui/placeholder/error-state'
import { FullWindowLayout } from './full-window-layout'

/** Handles errors that no other error page handles: reports them, and offers to reload the page. */
export class CrashBoundary extends Component<{ children: ReactNode }, { isBroken: boolean }> {
  override state = { isBroken: false }

  static getDerivedStateFromError() {
    return { isBroken: true }
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    captureException(error, { level: 'fatal', extra: { componentStack } })
  }

  override render() {
    if (!this.state.isBroken) return this.props.children
    return (
      <FullWindowLayout>
        <ErrorState
          title={appI18n.t('resourceErrorBoundary.defaultMessage')}
          onRetry={() => location.reload()}
        />
      </FullWindowLayout>
    )
  }
}
