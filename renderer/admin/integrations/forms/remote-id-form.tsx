import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { isHttpUrl } from '@/core/page/link-target'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { saveIntegrationChanges } from '../integration-queries'
import {
  isIntegrationConfigured,
  needsRemotePbxId,
  SpecialIntegrationId,
  validateRemotePbxId,
} from '../integration-rules'
import { IntegrationFormLayout, type IntegrationFormProps, showSaveResultToast } from './integration-form'

/** The settings of an integration whose only setting is the id of the PBX in the other system. */
export function RemoteIdForm({ pbxId, integration, title, description }: IntegrationFormProps) {
  const { t } = useTranslation()
  const { id, auth2, documentation_url: documentation } = integration
  const isRequired = needsRemotePbxId(integration)
  const form = useRecordForm({
    saved: useMemo(() => ({ auth2: auth2 ?? '' }), [auth2]),
    validate: values => ({ auth2: isRequired ? validateRemotePbxId(t, values.auth2) : undefined }),
    save: values => showSaveResultToast(saveIntegrationChanges(pbxId, id, values)),
  })
  const label = id === SpecialIntegrationId.Yapi ? 'practiceGuidLabel' : 'remoteIdLabel'
  return (
    <IntegrationFormLayout
      form={form}
      title={title}
      description={description}
      saveLabel={t(
        `webhooks.common.${isIntegrationConfigured(integration) ? 'update' : 'create'}Integration`,
      )}
    >
      <FormField
        label={t(`webhooks.detail.${label}`)}
        required={isRequired}
        error={form.getError('auth2')}
        help={
          documentation &&
          isHttpUrl(documentation) && (
            <a href={documentation} target="_blank" rel="noopener noreferrer">
              {t('webhooks.common.learnMore')}
            </a>
          )
        }
      >
        <VantriInput
          value={form.values.auth2}
          onChange={event => form.change({ auth2: event.currentTarget.value })}
        />
      </FormField>
    </IntegrationFormLayout>
  )
}
