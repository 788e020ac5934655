import { useTranslation } from 'react-i18next'
import { StatusBadge } from '@/ui/badge/status-badge'

interface PlaylistStatusBadgeProps {
  kind: 'default' | 'system' | 'notPlayable'
}

const COLORS = { default: 'green', system: 'gray', notPlayable: 'orange' } as const

export function PlaylistStatusBadge({ kind }: PlaylistStatusBadgeProps) {
  const { t } = useTranslation()
  const appearance = { label: t(`musicOnHold.list.${kind}Badge`), colorPalette: COLORS[kind] }
  return <StatusBadge status={kind} config={{ [kind]: appearance }} />
}
