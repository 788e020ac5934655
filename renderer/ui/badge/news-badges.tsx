/*
 * Wraps CountBadge for two translated labels. The fixed props come after the spread attributes, so
 * a caller cannot override the size or the text.
 */
import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { CountBadge, CountBadgeVariant } from './count-badge'

type NewsBadgeProps = Omit<ComponentProps<typeof CountBadge>, 'count' | 'variant' | 'size'>

export function BetaBadge(attributes: NewsBadgeProps) {
  const { t } = useTranslation()
  return <CountBadge {...attributes} size="sm" count={t('experimentsState.badge.beta')} />
}

export function NewBadge(attributes: NewsBadgeProps) {
  const { t } = useTranslation()
  return (
    <CountBadge {...attributes} size="sm" variant={CountBadgeVariant.Popup} count={t('baseSettings.new')} />
  )
}
