import { type FormEvent, useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { Checkbox } from '@/ui/fields/checkbox'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import {
  applySelectionChanges,
  type SelectionChanges,
  toggleSelectionChange,
} from '@/ui/fields/selection-changes'
import { VantriInput } from '@/ui/fields/vantri-input'
import { AlertBanner } from '@/ui/text/alert-banner'
import { saveWebhookSettings } from '../integration-queries'
import { validateCallbackUrl, validateRemotePbxId } from '../integration-rules'
import { IntegrationFormLayout, type IntegrationFormProps, showSaveResultToast } from './integration-form'
import styles from './webhooks-form.module.css'

const NO_EVENT_CHANGES: SelectionChanges<string> = new Map()

/** Selects the events that the service sends, and the URL that receives them. */
export function WebhooksForm({ pbxId, integration, title, description }: IntegrationFormProps) {
  const { t } = useTranslation()
  const { id, remote_id, callback_url_v2, selected_events, available_events } = integration
  const form = useRecordForm({
    saved: useMemo(
      () => ({
        remote_id: remote_id ?? '',
        callback_url: callback_url_v2 ?? '',
        eventChanges: NO_EVENT_CHANGES,
      }),
      [remote_id, callback_url_v2],
    ),
    validate: values => ({
      remote_id: validateRemotePbxId(t, values.remote_id),
      callback_url: validateCallbackUrl(t, values.callback_url),
    }),
    save: ({ callback_url }, changes) =>
      showSaveResultToast(
        saveWebhookSettings(pbxId, id, {
          ...changes,
          ...(changes.callback_url && { callback_url: callback_url.trim() }),
        }),
      ),
  })
  const { values, change } = form
  const storedEvents = selected_events ?? []
  const events = applySelectionChanges(storedEvents, values.eventChanges)
  const submit = async (event?: FormEvent) => {
    event?.preventDefault()
    if (!form.isComplete || events.length > 0) return form.submit()
    openConfirmationDialog({
      getTexts: t => ({
        title,
        message: t('webhooks.webhooksV2.noEventsWarning'),
        cancelText: t('webhooks.webhooksV2.goBack'),
        confirmText: t('webhooks.webhooksV2.saveAnyway'),
      }),
      onConfirm: () => void form.submit(),
    })
  }
  return (
    <IntegrationFormLayout
      form={{ ...form, submit }}
      title={title}
      description={description}
      saveLabel={t(`webhooks.common.${remote_id ? 'update' : 'create'}Integration`)}
    >
      <FormField label={t('webhooks.webhooksV2.remoteId')} required error={form.getError('remote_id')}>
        <VantriInput
          placeholder={t('webhooks.webhooksV2.remoteIdPlaceholder')}
          value={values.remote_id}
          onChange={event => change({ remote_id: event.currentTarget.value })}
        />
      </FormField>
      <FormField label={t('webhooks.webhooksV2.callbackUrl')} required error={form.getError('callback_url')}>
        <VantriInput
          type="url"
          placeholder={t('webhooks.webhooksV2.callbackUrlPlaceholder')}
          value={values.callback_url}
          onChange={event => change({ callback_url: event.currentTarget.value })}
        />
      </FormField>
      <fieldset className={styles.events} disabled={form.isSaving}>
        <legend>{t('webhooks.webhooksV2.eventSelectors')}</legend>
        {available_events?.length ? (
          available_events.map(name => (
            <Checkbox
              key={name}
              checked={events.includes(name)}
              onCheckedChange={() =>
                change({ eventChanges: toggleSelectionChange(storedEvents, values.eventChanges, name) })
              }
            >
              {name}
            </Checkbox>
          ))
        ) : (
          <AlertBanner>{t('webhooks.webhooksV2.eventSelectorsLoadError')}</AlertBanner>
        )}
      </fieldset>
    </IntegrationFormLayout>
  )
}
