import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { Integration } from '@/core/service/integrations'
import { StatusBadge } from '@/ui/badge/status-badge'
import { humanizeKey } from './integration-rules'
import styles from './logo.module.css'

/** The folder of the logos on the server that hosts the app. */
const LOGO_PATH = '/integrations/'

/** Shows the integration's name if it has no logo or the logo can't be loaded. */
export function IntegrationLogo({ integration: { name, img_url } }: { integration: Integration }) {
  const [hasFailed, setHasFailed] = useState(false)
  if (!img_url || hasFailed) return <strong>{humanizeKey(name)}</strong>
  return (
    <img
      className={styles.logo}
      src={LOGO_PATH + img_url}
      alt={humanizeKey(name)}
      loading="lazy"
      onError={() => setHasFailed(true)}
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
