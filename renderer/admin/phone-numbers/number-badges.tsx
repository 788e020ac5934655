import { useTranslation } from 'react-i18next'
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { StatusBadge } from '@/ui/badge/status-badge'
import type { AccentColorName } from '@/ui/theme/themes'
import { formatPhoneNumberType, getPhoneNumberStatusColor, getPhoneNumberTypeColor } from './number-formats'

interface BadgeProps {
  color: AccentColorName
  children: string
}

export function Badge({ color, children }: BadgeProps) {
  return <StatusBadge status="" config={{}} fallback={{ label: children, colorPalette: color }} />
}

/** The status of the number, such as "Porting". */
export function PhoneNumberStatusBadge({ status }: { status: PhoneNumberRecord['status'] }) {
  return status?.display ? (
    <Badge color={getPhoneNumberStatusColor(status.display)}>{status.display}</Badge>
  ) : (
    '—'
  )
}

export function PhoneNumberTypeBadge({ type }: { type: PhoneNumberRecord['type'] }) {
  const { t } = useTranslation()
  return type ? <Badge color={getPhoneNumberTypeColor(type)}>{formatPhoneNumberType(t, type)}</Badge> : '—'
}
