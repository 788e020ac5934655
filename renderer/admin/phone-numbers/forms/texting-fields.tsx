import { useTranslation } from 'react-i18next'
import { FormField } from '@/ui/fields/form-field'
import { Switch } from '@/ui/fields/switch'
import { VantriInput } from '@/ui/fields/vantri-input'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { QueryContent } from '@/ui/placeholder/query-content'
import { Combobox } from '@/ui/select/combobox'
import { AlertBanner } from '@/ui/text/alert-banner'
import type { FieldOptionsQueryResult, PhoneNumberFieldsProps } from './number-fields'
import styles from './number-forms.module.css'

const CAMPAIGN_ID_LENGTH = 7

interface TextingFieldsProps extends PhoneNumberFieldsProps {
  integrations: FieldOptionsQueryResult
}

/** The fields that enable texting and relay texts to an integration. */
export function PhoneNumberTextingFields({ form, integrations }: TextingFieldsProps) {
  const { t } = useTranslation()
  const { values, change, getError } = form
  const campaignError = getError('campaign_id')
  return (
    <div data-wide className={styles.fields}>
      <Switch
        checked={values.sms_enabled}
        onCheckedChange={sms_enabled =>
          change(sms_enabled ? { sms_enabled } : { sms_enabled, sms_relay: false, integration: null })
        }
      >
        {t('phoneNumbers.edit.smsEnabledLabel')}
      </Switch>
      <Switch
        checked={values.sms_relay}
        disabled={!values.sms_enabled}
        onCheckedChange={sms_relay => change(sms_relay ? { sms_relay } : { sms_relay, integration: null })}
      >
        {t('phoneNumbers.edit.smsRelayLabel')}
      </Switch>
      <div role="alert" data-wide className={styles.alert}>
        {values.sms_enabled && <AlertBanner>{t('phoneNumbers.edit.smsEnabledWarning')}</AlertBanner>}
      </div>
      <FormField
        label={t('phoneNumbers.edit.smsRelayIntegrationLabel')}
        disabled={!values.sms_relay}
        help={!values.sms_relay && t('phoneNumbers.edit.smsRelayIntegrationDisabledHelp')}
        error={getError('integration')}
      >
        <QueryContent query={integrations} layout="alert">
          {options => (
            <Combobox
              disabled={!values.sms_relay}
              placeholder={t('phoneNumbers.edit.integrationSearchPlaceholder')}
              selectedText={options.find(({ id }) => id === values.integration)?.name ?? ''}
              noneRow={{
                key: '',
                content: t('phoneNumbers.edit.noIntegration'),
                isSelected: values.integration === null,
              }}
              findRows={search =>
                options
                  .filter(({ name }) => someTextMatchesSearch(search, name))
                  .map(({ id, name }) => ({
                    key: String(id),
                    content: name,
                    isSelected: id === values.integration,
                  }))
              }
              emptyMessage={search => (search ? t('phoneNumbers.edit.noIntegrationMatches') : '')}
              onSelect={key => change({ integration: key ? Number(key) : null })}
            />
          )}
        </QueryContent>
      </FormField>
      <FormField
        label={t('phoneNumbers.edit.campaignIdLabel')}
        help={!campaignError && t('phoneNumbers.edit.campaignIdHelp')}
        error={campaignError}
      >
        <VantriInput
          maxLength={CAMPAIGN_ID_LENGTH}
          autoComplete="off"
          spellCheck={false}
          value={values.campaign_id}
          onChange={event => change({ campaign_id: event.currentTarget.value.toUpperCase() })}
        />
      </FormField>
    </div>
  )
}
