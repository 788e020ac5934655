import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { saveIntegrationChanges } from '../integration-queries'
import { isIntegrationConfigured, validateCallbackUrl } from '../integration-rules'
import { IntegrationFormLayout, type IntegrationFormProps, showSaveResultToast } from './integration-form'

/** The settings of an integration that only needs a callback URL. */
export function CallbackUrlForm({ pbxId, integration, title, description }: IntegrationFormProps) {
  const { t } = useTranslation()
  const { id, callback_url_v2: address } = integration
  const form = useRecordForm({
    saved: useMemo(() => ({ callback_url: address ?? '' }), [address]),
    validate: values => ({ callback_url: validateCallbackUrl(t, values.callback_url) }),
    save: values =>
      showSaveResultToast(saveIntegrationChanges(pbxId, id, { callback_url: values.callback_url.trim() })),
  })
  return (
    <IntegrationFormLayout
      form={form}
      title={title}
      description={description}
      saveLabel={t(
        `webhooks.common.${isIntegrationConfigured(integration) ? 'update' : 'create'}Integration`,
      )}
    >
      <FormField label={t('webhooks.dolphin.webhookUrl')} required error={form.getError('callback_url')}>
        <VantriInput
          type="url"
          placeholder={t('webhooks.webhooksV2.callbackUrlPlaceholder')}
          value={form.values.callback_url}
          onChange={event => form.change({ callback_url: event.currentTarget.value })}
        />
      </FormField>
    </IntegrationFormLayout>
  )
}
