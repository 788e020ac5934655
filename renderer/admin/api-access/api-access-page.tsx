import { useMutation, useQuery } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { formatApiError } from '@/core/http/api-error-details'
import { deployment } from '@/core/platform/deployment'
import type { IntegrationAuthKeys } from '@/core/service/integrations'
import { useUserSession } from '@/core/session/use-user-session'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DetailSection } from '@/ui/card/detail-section'
import { CopyButton } from '@/ui/copy/copy-button'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { QueryContent } from '@/ui/placeholder/query-content'
import { AlertBanner } from '@/ui/text/alert-banner'
import styles from './api-access-page.module.css'
import { apiKeysQuery, generateOrRemoveApiKeys } from './api-keys-queries'

const KEY_PARTS = [
  { part: 'key', label: 'formatIdent1' },
  { part: 'token', label: 'formatIdent2' },
  { part: 'pid', label: 'formatIdent3' },
] as const

const TEXTS = {
  generate: { title: 'confirmRegenerateTitle', body: 'confirmRegenerateBody', failed: 'failedToGenerate' },
  regenerate: {
    title: 'confirmRegenerateTitle',
    body: 'confirmRegenerateBody',
    failed: 'failedToRegenerate',
  },
  remove: { title: 'confirmRemoveTitle', body: 'confirmRemoveBody', failed: 'failedToRemove' },
} as const

/** The page with the API keys that an administrator gives to partners. */
export function ApiAccessPage() {
  const pbxId = useUserSession(session => session.pbxId)
  return pbxId !== undefined && <ApiKeys pbxId={pbxId} />
}

function ApiKeys({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const keys = useQuery(apiKeysQuery(pbxId))
  const change = useMutation({
    mutationFn: (kind: keyof typeof TEXTS) => generateOrRemoveApiKeys(pbxId, kind),
    // Prevents the default error toast, because the page shows the error itself.
    onError: () => {},
  })
  const [actionToConfirm, setActionToConfirm] = useState<'regenerate' | 'remove'>()
  const shownAction = useLastNonEmpty(actionToConfirm) ?? 'regenerate'
  const isRunning = (kind: keyof typeof TEXTS) => change.isPending && change.variables === kind
  const renderActionButton = (kind: 'regenerate' | 'remove', variant: ButtonVariant) => (
    <VantriButton
      variant={variant}
      disabled={change.isPending}
      isLoading={isRunning(kind)}
      onClick={() => setActionToConfirm(kind)}
    >
      {t(`webhooks.authKeys.${kind}`)}
    </VantriButton>
  )
  const { apiDocumentation } = deployment.links

  const page = useRef<HTMLDivElement>(null)
  const hasKeys = Boolean(keys.data)
  const findFirstButton = () => page.current?.querySelector('button') ?? null
  // The pressed button may have been replaced by others. The focus then moves to the first of them.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the effect must run when the buttons change
  useEffect(() => {
    if (!change.isIdle && document.activeElement === document.body) findFirstButton()?.focus()
  }, [hasKeys])
  return (
    <div ref={page} className={styles.page}>
      <DetailSection
        title={t('webhooks.authKeys.title')}
        areActionsAlwaysVisible
        actions={
          keys.data === null && (
            <VantriButton
              size="sm"
              isLoading={isRunning('generate')}
              onClick={() => change.mutate('generate')}
            >
              {t('webhooks.authKeys.generate')}
            </VantriButton>
          )
        }
      >
        <p>{t('webhooks.authKeys.description')}</p>
        <AlertBanner>{t('webhooks.authKeys.confidential')}</AlertBanner>
        {change.isError && (
          <p role="alert" className={styles.failure}>
            {[t(`webhooks.authKeys.${TEXTS[change.variables].failed}`), formatApiError(change.error)]
              .filter(Boolean)
              .join(': ')}
          </p>
        )}
        <QueryContent query={keys} errorTitle={t('webhooks.authKeys.failedToLoad')}>
          {data =>
            data ? (
              <>
                <Keys keys={data} />
                <div className={styles.actions}>
                  {renderActionButton('regenerate', ButtonVariant.Default_200)}
                  {renderActionButton('remove', ButtonVariant.Destructive_200)}
                </div>
              </>
            ) : (
              <p>{t('webhooks.authKeys.noKeys')}</p>
            )
          }
        </QueryContent>
        {apiDocumentation && (
          <a href={apiDocumentation} target="_blank" rel="noopener noreferrer">
            {t('webhooks.authKeys.apiDocsLabel')}
          </a>
        )}
      </DetailSection>
      <ConfirmDialog
        open={actionToConfirm !== undefined}
        isDestructive
        maxWidth="30rem"
        title={t(`webhooks.authKeys.${TEXTS[shownAction].title}`)}
        message={t(`webhooks.authKeys.${TEXTS[shownAction].body}`)}
        confirmLabel={t('webhooks.authKeys.confirmProceed')}
        cancelLabel={t('webhooks.authKeys.confirmCancel')}
        onConfirm={() => {
          change.mutate(shownAction)
          setActionToConfirm(undefined)
        }}
        // The keys may be deleted before the dialog closes, and with them the button that opened it.
        finalFocusEl={() => (hasKeys ? null : findFirstButton())}
        onClose={() => setActionToConfirm(undefined)}
      />
    </div>
  )
}

function Keys({ keys }: { keys: IntegrationAuthKeys }) {
  const { t } = useTranslation()
  const combined = KEY_PARTS.map(({ part }) => keys[part]).join('/')
  const rows = [
    ...KEY_PARTS.map(({ part, label }) => ({ label: t(`webhooks.authKeys.${label}`), value: keys[part] })),
    { label: t('webhooks.authKeys.combinedToken'), value: combined },
  ]
  return (
    <>
      <dl className={styles.keys}>
        {rows.map(({ label, value }) => (
          <div key={label}>
            <dt>{label}</dt>
            <dd>
              <code>{value}</code>
              <CopyButton
                size="sm"
                variant={IconButtonVariant.Default_200}
                value={value}
                copyAriaLabel={`${t('webhooks.authKeys.copy')} ${label}`}
                copiedAriaLabel={t('webhooks.authKeys.copied')}
              />
            </dd>
          </div>
        ))}
      </dl>
      <p className={styles.hint}>{t('webhooks.authKeys.combinedTokenHint')}</p>
    </>
  )
}
