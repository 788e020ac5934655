import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Integration } from '@/core/service/integrations'
import { StatusBadge } from '@/ui/badge/status-badge'
import { humanizeKey } from './integration-rules'
import styles from './logo.module.css'

/** Where whoever serves the pages has the pictures. */
const PICTURES = '/integrations/'

/** The name, where there is no picture or it doesn't come. */
export function Logo({ integration: { name, img_url } }: { integration: Integration }) {
  const [isMissing, setIsMissing] = useState(false)
  if (!img_url || isMissing) return <strong>{humanizeKey(name)}</strong>
  return (
    <img
      className={styles.logo}
      src={PICTURES + img_url}
      alt={humanizeKey(name)}
      loading="lazy"
      onError={() => setIsMissing(true)}
    />
  )
}

export function BetaBadge({ integration: { status } }: { integration: Integration }) {
  const { t } = useTranslation()
  if (status !== 'pending') return null
  return (
    <StatusBadge
      status={status}
      config={{ pending: { label: t('webhooks.common.beta'), colorPalette: 'orange' } }}
    />
  )
}
