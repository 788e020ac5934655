import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Integration } from '@/core/service/integrations'
import { StatusBadge } from '@/ui/badge/status-badge'
import { humanizeKey } from './integration-rules'
import styles from './logo.module.css'

/** The folder of the logos on the server that hosts the app. */
const PICTURES = '/integrations/'

/** Shows the integration's name if it has no logo or the logo can't be loaded. */
export function IntegrationLogo({ integration: { name, img_url } }: { integration: Integration }) {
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
