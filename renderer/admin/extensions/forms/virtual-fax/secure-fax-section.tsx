import { useTranslation } from 'react-i18next'
import { DetailSection } from '@/ui/card/detail-section'
import { type FormBinding, SelectField, SwitchField, TextField } from '@/ui/fields/form-fields'
import styles from '../extension-forms.module.css'
import type { VirtualFaxFormValues } from './fax-values'

const DOWNLOADS = [
  { value: 1, content: 'extensions.edit.virtualFax.singleDownload' },
  { value: 5, content: 'extensions.edit.virtualFax.download5' },
  { value: 10, content: 'extensions.edit.virtualFax.download10' },
  { value: 15, content: 'extensions.edit.virtualFax.download15' },
]

const RETRIES = [
  { value: 1, content: 'extensions.common.none' },
  { value: 5, content: 'extensions.edit.virtualFax.retries5' },
  { value: 10, content: 'extensions.edit.virtualFax.retries10' },
  { value: 15, content: 'extensions.edit.virtualFax.retries15' },
]

const MINUTES_OF_DAY = 1440
const EXPIRIES = [1, 2, 3, 7, 15, 30].map(days => ({
  value: days * MINUTES_OF_DAY,
  content: `extensions.edit.virtualFax.day${days}`,
}))

/** Whether faxes are sent as links, and how long and how often these can be opened. */
export function SecureFaxSection({ form }: { form: FormBinding<VirtualFaxFormValues> }) {
  const { t } = useTranslation()
  return (
    <DetailSection title={t('extensions.edit.virtualFax.secureFax')}>
      <SwitchField
        form={form}
        name="allow_message_review"
        label={t('extensions.edit.virtualFax.secureFax')}
      />
      {form.values.allow_message_review && (
        <div className={styles.fields}>
          <SelectField
            form={form}
            name="secure_fax_download_count"
            label={t('extensions.edit.virtualFax.download')}
            items={DOWNLOADS}
          />
          <SelectField
            form={form}
            name="secure_fax_failed_login_retries"
            label={t('extensions.edit.virtualFax.failedLoginRetries')}
            items={RETRIES}
          />
          <SelectField
            form={form}
            name="secure_fax_link_expiry_minutes"
            label={t('extensions.edit.virtualFax.linkExpiresIn')}
            items={EXPIRIES}
          />
          <TextField
            form={form}
            name="secure_fax_password"
            type="password"
            label={t('extensions.edit.virtualFax.changePasswordOptional')}
          />
          <TextField
            form={form}
            name="password_again"
            type="password"
            label={t('resetPassword.confirmPasswordLabel')}
          />
        </div>
      )}
    </DetailSection>
  )
}
