import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { isWebAddress } from '@/core/page/link-target'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { saveIntegration } from '../integration-queries'
import { checkRemoteId, IntegrationKind, isSetUp, needsRemoteId } from '../integration-rules'
import { IntegrationForm, type IntegrationFormProps, showSaveToast } from './integration-form'

/** The settings of an integration that only needs the id of the PBX in the other system. */
export function RemoteIdForm({ pbxId, integration, title, description }: IntegrationFormProps) {
  const { t } = useTranslation()
  const { id, auth2, documentation_url: documentation } = integration
  const isRequired = needsRemoteId(integration)
  const form = useRecordForm({
    saved: useMemo(() => ({ auth2: auth2 ?? '' }), [auth2]),
    check: values => ({ auth2: isRequired ? checkRemoteId(t, values.auth2) : undefined }),
    save: values => showSaveToast(saveIntegration(pbxId, id, values)),
  })
  const label = id === IntegrationKind.Yapi ? 'practiceGuidLabel' : 'remoteIdLabel'
  return (
    <IntegrationForm
      form={form}
      title={title}
      description={description}
      saveLabel={t(`webhooks.common.${isSetUp(integration) ? 'update' : 'create'}Integration`)}
    >
      <FormField
        label={t(`webhooks.detail.${label}`)}
        required={isRequired}
        error={form.findError('auth2')}
        help={
          documentation &&
          isWebAddress(documentation) && (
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
    </IntegrationForm>
  )
}
