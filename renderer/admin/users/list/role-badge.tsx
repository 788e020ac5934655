import { StatusBadge } from '@/ui/badge/status-badge'
import type { AccentColorName } from '@/ui/theme/themes'

/** Colors by a part of the role's name. The order matters: "unrestricted" contains "restricted". */
const COLORS: [part: string, color: AccentColorName][] = [
  ['super', 'blue'],
  ['senior', 'cyan'],
  ['admin', 'purple'],
  ['unrestricted', 'green'],
  ['restricted', 'red'],
]

export function RoleBadge({ role }: { role: string | null }) {
  const name = role?.toLowerCase() ?? ''
  const colorPalette = COLORS.find(([part]) => name.includes(part))?.[1] ?? 'gray'
  return <StatusBadge status={role ?? ''} config={{}} fallback={{ label: role || '—', colorPalette }} />
}
