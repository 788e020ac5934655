import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { generatePath, Link, useLocation } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { Integration } from '@/core/service/integrations'
import { useUserSession } from '@/core/session/use-user-session'
import { StatusBadge } from '@/ui/badge/status-badge'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { integrationsQuery } from './integration-queries'
import { convertHtmlToPlainText } from './integration-rules'
import styles from './integrations-page.module.css'
import { BetaBadge, IntegrationLogo } from './logo'

/** Shows the available integrations as cards. */
export function IntegrationsPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <Integrations pbxId={pbxId} />
}

function Integrations({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const integrations = useQuery(integrationsQuery(pbxId))
  return (
    <section className={styles.page}>
      <h2>{t('nav.integrations')}</h2>
      <QueryContent query={integrations} errorTitle={t('webhooks.list.failedToLoad')}>
        {data =>
          data.length > 0 ? (
            <ul className={styles.cards}>
              {data.map(integration => (
                <Card key={integration.id} integration={integration} />
              ))}
            </ul>
          ) : (
            <EmptyState title={t('webhooks.list.noIntegrationsAvailable')} />
          )
        }
      </QueryContent>
    </section>
  )
}

function Card({ integration }: { integration: Integration }) {
  const { t } = useTranslation()
  const { search } = useLocation()
  const { id, activation, offer, description } = integration
  const text = convertHtmlToPlainText(offer) || convertHtmlToPlainText(description)
  const isActive = activation?.is_active ?? false
  return (
    <li className={styles.card}>
      <Link
        to={{ pathname: generatePath(AppRoute.INTEGRATION_DETAIL, { integrationId: String(id) }), search }}
        className={styles.link}
      >
        <IntegrationLogo integration={integration} />
      </Link>
      {text && <p className={styles.text}>{text}</p>}
      <footer>
        <BetaBadge integration={integration} />
        <StatusBadge
          status={String(isActive)}
          config={{
            true: { label: t('webhooks.list.integrated'), colorPalette: 'green' },
            false: { label: t('webhooks.list.learnMore'), colorPalette: 'gray' },
          }}
        />
      </footer>
    </li>
  )
}
