import { Voicemail } from 'lucide-react'
import { noop } from '@/core/page/noop'
import { VantriButton } from '@/ui/button/vantri-button'
import { CopyButton } from '@/ui/copy/copy-button'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { ErrorState } from '@/ui/placeholder/error-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import type { Samples } from '../samples'

export const samples: Samples = {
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
}
