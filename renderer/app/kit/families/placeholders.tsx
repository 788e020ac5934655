/*
 * Supplies fixed sample elements for the placeholders and the copy controls, keyed by heading and
 * then by state caption. `UiKitPage` collects the `samples` export and draws each element in its
 * own figure. The query samples get a hand-made object instead of a running query.
 */
import { Voicemail } from 'lucide-react'
import { noop } from '@/core/page/noop'
import { VantriButton } from '@/ui/button/vantri-button'
import { CopyButton } from '@/ui/copy/copy-button'
import { CopyableText } from '@/ui/copy/copyable-text'
import { EmptySearchResults } from '@/ui/placeholder/empty-search-results'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { ErrorState } from '@/ui/placeholder/error-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import type { SamplesByComponent } from '../samples'

/**
 * Stands in for a query without data whose error was counted once. The 'not yet' sample spreads it
 * and sets `errorUpdateCount` to 0, so the two `QueryContent` samples differ in that field alone.
 */
const failed = {
  data: undefined,
  error: { status: 503 },
  errorUpdateCount: 1,
  // A retry resolves at once with another error and sends no request. `failed` itself never
  // changes.
  refetch: async () => ({ isError: true }),
}

export const samples: SamplesByComponent = {
  Loaded: {
    'not yet': <QueryContent query={{ ...failed, errorUpdateCount: 0 }}>{() => null}</QueryContent>,
    'after a failure': <QueryContent query={failed}>{() => null}</QueryContent>,
  },
  EmptySearchResults: { 'of a search': <EmptySearchResults search="anders" /> },
  LoadingState: {
    centered: <LoadingState />,
    'without a title': <LoadingState title="" />,
    alert: <LoadingState layout="alert" />,
  },
  ErrorState: {
    centered: <ErrorState description="The rooms did not load." onRetry={noop} />,
    alert: <ErrorState layout="alert" description="The rooms did not load." onRetry={noop} />,
  },
  EmptyState: {
    centered: (
      <EmptyState
        icon={<Voicemail />}
        title="No voicemails"
        description="New ones appear here."
        action={<VantriButton size="sm">Record a greeting</VantriButton>}
      />
    ),
    alert: <EmptyState layout="alert" title="No voicemails" description="New ones appear here." />,
  },
  CopyButton: {
    'an icon': <CopyButton value="101" label="extension" />,
    'with a text': <CopyButton value="101" text="Copy extension" />,
  },
  CopyableText: { 'a value': <CopyableText value="anna@practice.example" /> },
}
