import { useTranslation } from 'react-i18next'
import { getTimeZoneOptions } from '@/core/formats/time-zones'
import { type FormBinding, SelectField, SwitchField, TextField } from '@/ui/fields/form-fields'
import { SoundClipField } from '../../sound-fields'
import styles from '../extension-forms.module.css'
import type { VoicemailFieldValues } from './voicemail-field-values'

interface MailboxFieldsProps {
  form: FormBinding<VoicemailFieldValues>
}

/** The fields for the time zone and the password of a voicemail box. */
export function BasicVoicemailFields({ form }: MailboxFieldsProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.fields}>
      <SelectField
        form={form}
        name="voicemail_time_zone"
        label={t('extensions.edit.shared.voicemailTimeZone')}
        items={getTimeZoneOptions(form.values.voicemail_time_zone)}
      />
      <TextField
        form={form}
        name="voicemail_password"
        label={t('extensions.edit.shared.voicemailPassword')}
        inputMode="numeric"
        maxLength={20}
      />
    </div>
  )
}

/** The settings for email notifications of new messages. */
export function VoicemailNotificationFields({ form }: MailboxFieldsProps) {
  const { t } = useTranslation()
  const isOn = form.values.send_email_notifications
  return (
    <>
      <div className={styles.switches}>
        <SwitchField
          form={form}
          name="send_email_notifications"
          label={t('extensions.edit.shared.sendEmailNotifications')}
        />
        {isOn && (
          <>
            <SwitchField
              form={form}
              name="attach_voicemail_message"
              label={t('extensions.edit.shared.attachVoicemailMessage')}
            />
            <SwitchField
              form={form}
              name="delete_message_after_send"
              label={t('extensions.edit.shared.deleteMessageAfterSend')}
            />
          </>
        )}
      </div>
      {isOn && (
        <TextField
          form={form}
          name="message_email_address"
          label={t('extensions.edit.shared.messageEmailAddress')}
          placeholder={t('extensions.edit.shared.emailPlaceholder')}
          inputMode="email"
          required
        />
      )}
    </>
  )
}

/** The settings for the greeting that callers hear. */
export function VoicemailGreetingFields({ form, pbxId }: MailboxFieldsProps & { pbxId: number }) {
  const { t } = useTranslation()
  return (
    <>
      <div className={styles.switches}>
        <SwitchField
          form={form}
          name="use_system_greetings"
          label={t('extensions.edit.shared.useSystemGreetings')}
        />
      </div>
      {!form.values.use_system_greetings && (
        <SoundClipField
          form={form}
          name="outgoing_message_unavailable_id"
          pbxId={pbxId}
          label={t('extensions.edit.shared.customGreeting')}
          noneLabel={t('extensions.common.none')}
        />
      )}
    </>
  )
}
