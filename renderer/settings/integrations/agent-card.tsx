import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { appToaster } from '@/core/announcements/toasts'
import { StatusBadge } from '@/ui/badge/status-badge'
import { ButtonVariant } from '@/ui/button/vantri-button'
import { SettingsPanel } from '@/ui/card/settings-layout'
import { CopyButton } from '@/ui/copy/copy-button'
import { IntegrationAgentAuthorizationSection } from './agent-authorization'
import type { MaskedIntegrationAgent } from './agents-query'
import styles from './integrations.module.css'

const ERROR_TOAST_MS = 4_000

export function IntegrationAgentPanel({ agent }: { agent: MaskedIntegrationAgent }) {
  const { t } = useTranslation()
  const titleId = useId()
  const { agentId, type, values, active, createdAt, updatedAt } = agent
  return (
    <SettingsPanel role="article" aria-labelledby={titleId} className={styles.card}>
      <header className={styles.agent}>
        <h3 id={titleId}>{type.name}</h3>
        <StatusBadge
          status={active === false ? 'paused' : 'active'}
          config={{
            active: { label: t('integrationsSettings.statusActive'), colorPalette: 'green' },
            paused: { label: t('integrationsSettings.statusPaused'), colorPalette: 'orange' },
          }}
        />
        <CopyButton
          size="sm"
          variant={ButtonVariant.Neutral_100}
          className={styles.id}
          value={agentId}
          text={t('integrationsSettings.agentId', { id: agentId })}
          copiedText={t('integrationsSettings.copiedConfirmation')}
          onCopyError={() =>
            appToaster.create({
              type: 'warning',
              title: t('integrationsSettings.copyIdFailedTitle'),
              duration: ERROR_TOAST_MS,
            })
          }
        />
      </header>
      <dl className={styles.facts}>
        {type.fields.map(({ key, label }, index) => (
          <Fact key={key} label={label} value={values[index] || t('integrationsSettings.notSet')} />
        ))}
        {[
          { label: t('integrationsSettings.createdLabel'), timestamp: createdAt },
          { label: t('integrationsSettings.updatedLabel'), timestamp: updatedAt },
        ].map(({ label, timestamp }) => (
          <Fact
            key={label}
            label={label}
            value={formatDate(timestamp) ?? t('integrationsSettings.unknownDate')}
          />
        ))}
      </dl>
      {type.authorization && (
        <IntegrationAgentAuthorizationSection agent={agent} help={type.authorization.help} />
      )}
    </SettingsPanel>
  )
}

function Fact({ label, value }: { label: string; value: string }) {
  return (
    <div>
      <dt>{label}</dt>
      <dd>{value}</dd>
    </div>
  )
}

/** Formats a date in the locale and the time zone of the browser. */
function formatDate(timestamp: string | null | undefined): string | undefined {
  const date = new Date(timestamp ?? '')
  return Number.isNaN(date.getTime()) ? undefined : date.toLocaleString()
}
