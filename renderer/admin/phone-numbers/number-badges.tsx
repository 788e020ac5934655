import { useTranslation } from 'react-i18next'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { StatusBadge } from '@/ui/badge/status-badge'
import type { ColorPalette } from '@/ui/theme/themes'
import { formatType, getStatusColor, getTypeColor } from './number-formats'

interface BadgeProps {
  color: ColorPalette
  children: string
}

export function Badge({ color, children }: BadgeProps) {
  return <StatusBadge status="" config={{}} fallback={{ label: children, colorPalette: color }} />
}

/** The status of the number, such as "Porting". */
export function NumberStatus({ status }: { status: PhoneNumberRecord['status'] }) {
  return status?.display ? <Badge color={getStatusColor(status.display)}>{status.display}</Badge> : '—'
}

export function NumberType({ type }: { type: PhoneNumberRecord['type'] }) {
  const { t } = useTranslation()
  return type ? <Badge color={getTypeColor(type)}>{formatType(t, type)}</Badge> : '—'
}
