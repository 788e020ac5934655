import { useTranslation } from 'react-i18next'
import type { MaskedIntegrationAgent } from './agents-query'
import { getIntegrationAuthorizationUrl } from './authorize-link'
import styles from './integrations.module.css'

interface AgentAuthorizationProps {
  agent: MaskedIntegrationAgent
  help: string
}

/** Links to the page where the practice authorizes the agent. */
export function IntegrationAgentAuthorizationSection({
  agent: { agentId, partner, type },
  help,
}: AgentAuthorizationProps) {
  const { t } = useTranslation()
  const link = getIntegrationAuthorizationUrl(partner, agentId)
  return (
    <section className={styles.authorization}>
      <h4>{t('integrationsSettings.auth')}</h4>
      {link ? (
        <>
          <p>{t('integrationsSettings.authDescription')}</p>
          <a
            className={styles.authorize}
            href={link}
            target="_blank"
            rel="noopener noreferrer"
            aria-label={`${t('integrationsSettings.authButton')}: ${type.name}`}
          >
            {t('integrationsSettings.authButton')}
          </a>
          <p className={styles.note}>{help}</p>
        </>
      ) : (
        <p>{t('integrationsSettings.authRegionNotSupported')}</p>
      )}
    </section>
  )
}
