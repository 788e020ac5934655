import { useMutation, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, useParams } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { AppRoute } from '@/core/page/app-route'
import type { Integration } from '@/core/service/integrations'
import { useUserSession } from '@/core/session/use-user-session'
import { StatusBadge } from '@/ui/badge/status-badge'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { Switch } from '@/ui/fields/switch'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { CallbackUrlForm } from './forms/callback-url-form'
import { RemoteIdForm } from './forms/remote-id-form'
import { WebhooksForm } from './forms/webhooks-form'
import { WorkstationsForm } from './forms/workstations-form'
import styles from './integration-page.module.css'
import { integrationQuery, setIntegrationActive } from './integration-queries'
import { convertHtmlToPlainText, humanizeKey, SpecialIntegrationId } from './integration-rules'
import { BetaBadge, IntegrationLogo } from './logo'

const FORMS = new Map([
  [SpecialIntegrationId.Dolphin, CallbackUrlForm],
  [SpecialIntegrationId.WebhooksV2, WebhooksForm],
  [SpecialIntegrationId.XlDent, WorkstationsForm],
] as [number, typeof CallbackUrlForm][])

/** Shows whether an integration is connected, and its settings. */
export function IntegrationPage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const id = Number(useParams().integrationId)
  return (
    <div className={styles.page}>
      <Link to={AppRoute.INTEGRATIONS} className={styles.back}>
        {t('webhooks.detail.back')}
      </Link>
      {pbxId !== undefined &&
        (Number.isInteger(id) ? (
          <IntegrationDetails key={id} pbxId={pbxId} id={id} />
        ) : (
          <IntegrationNotFound />
        ))}
    </div>
  )
}

function IntegrationNotFound() {
  const { t } = useTranslation()
  return <EmptyState title={t('webhooks.detail.failedToLoad')} />
}

function IntegrationDetails({ pbxId, id }: { pbxId: number; id: number }) {
  const { t } = useTranslation()
  const integration = useQuery(integrationQuery(pbxId, id))
  const Form = FORMS.get(id) ?? RemoteIdForm
  return (
    <QueryContent
      query={integration}
      errorTitle={t('webhooks.detail.failedToLoad')}
      notFound={<IntegrationNotFound />}
    >
      {data => (
        <>
          <header className={styles.header}>
            <IntegrationLogo integration={data} />
            <BetaBadge integration={data} />
            <StatusSwitch pbxId={pbxId} integration={data} />
          </header>
          <Form
            pbxId={pbxId}
            integration={data}
            title={formatTitle(data)}
            description={formatDescription(data)}
          />
        </>
      )}
    </QueryContent>
  )

  function formatTitle({ name }: Integration): string {
    if (id === SpecialIntegrationId.WebhooksV2) return t('webhooks.detail.webhooksV2Title')
    if (id === SpecialIntegrationId.XlDent) return t('webhooks.detail.xlDentTitle')
    return t('webhooks.detail.integrationTitle', { name: humanizeKey(name) })
  }

  function formatDescription({ description, offer }: Integration): string {
    if (id === SpecialIntegrationId.WebhooksV2) return t('webhooks.detail.webhooksV2Description')
    if (id === SpecialIntegrationId.XlDent) return t('webhooks.detail.xlDentDescription')
    return convertHtmlToPlainText(description) || convertHtmlToPlainText(offer)
  }
}

function StatusSwitch({ pbxId, integration }: { pbxId: number; integration: Integration }) {
  const { t } = useTranslation()
  const isActive = integration.activation?.is_active ?? false
  const change = useMutation({
    mutationFn: (next: boolean) => setIntegrationActive(pbxId, integration.id, next),
    onError: failure => showApiErrorToast(failure, { title: t('webhooks.detail.statusFailed') }),
  })
  return (
    <span className={styles.status}>
      <StatusBadge
        status={String(isActive)}
        config={{
          true: { label: t('webhooks.detail.on'), colorPalette: 'green' },
          false: { label: t('webhooks.detail.off'), colorPalette: 'gray' },
        }}
      />
      <Switch
        checked={isActive}
        onCheckedChange={next => change.mutate(next)}
        {...(change.isPending && DISABLED_BUTTON_ATTRIBUTES)}
      >
        {t('webhooks.detail.status')}
      </Switch>
    </span>
  )
}
