import { QueryClientProvider } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { queryClient } from '@/core/cache/query-client'
import { CrashBoundary } from './crash-boundary'

/** The providers that the root component of every window needs. */
export function RootProviders({ children }: { children: ReactNode }) {
  return (
    <CrashBoundary>
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    </CrashBoundary>
  )
}
