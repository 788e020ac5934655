import { InitialsAvatar } from '@/ui/avatar/initials-avatar'
import { AutoColorBadge } from '@/ui/badge/auto-color-badge'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import { BetaBadge, NewBadge } from '@/ui/badge/news-badges'
import { StatusBadge } from '@/ui/badge/status-badge'
import { UnreadCountPill } from '@/ui/badge/unread-count-pill'
import type { SamplesByComponent } from '../samples'

const statuses = {
  active: { label: 'Active', colorPalette: 'green' },
  pending: { label: 'Pending', colorPalette: 'orange' },
  failed: { label: 'Failed', colorPalette: 'red' },
  ported: { label: 'Ported', colorPalette: 'blue' },
  selected: { label: 'Selected', colorPalette: 'brand' },
} as const

export const samples: SamplesByComponent = {
  ExtensionBadge: {
    ...Object.fromEntries(
      Object.values(ExtensionBadgeVariant).map(variant => [
        variant,
        <ExtensionBadge key={variant} extension={101} variant={variant} />,
      ]),
    ),
    White: (
      <div style={{ padding: '0.25rem', background: 'var(--brand-solid)' }}>
        <ExtensionBadge extension={101} variant={ExtensionBadgeVariant.White} />
      </div>
    ),
    'in every size': (['sm', 'md', 'lg', 'xl'] as const).map(size => (
      <ExtensionBadge key={size} extension={101} size={size} />
    )),
    found: <ExtensionBadge extension={101} searchTerm="10" />,
  },
  StatusBadge: {
    ...Object.fromEntries(
      Object.keys(statuses).map(status => [
        status,
        <StatusBadge key={status} status={status} config={statuses} />,
      ]),
    ),
    unheard: <StatusBadge status="draft" config={statuses} />,
  },
  AutoColorBadge: {
    'of many texts': ['Stable', 'Beta', 'Nightly', 'Canary', 'Internal', 'Preview', 'Early'].map(label => (
      <AutoColorBadge key={label} label={label} />
    )),
  },
  UnreadCountPill: { 'of one': <UnreadCountPill count={1} />, 'of many': <UnreadCountPill count={150} /> },
  InitialsAvatar: {
    'in every size': (['sm', 'lg'] as const).map(size => (
      <InitialsAvatar key={size} firstName="Élodie" lastName="van der Berg" size={size} />
    )),
  },
  NewsBadges: { beta: <BetaBadge />, new: <NewBadge /> },
}
