import { useTranslation } from 'react-i18next'
import { DetailSection } from '@/ui/card/detail-section'
import { type FieldsForm, SwitchField } from '@/ui/fields/form-fields'
import styles from '../extension-forms.module.css'
import { GreetingFields, MailboxAccessFields, NotificationFields } from '../mailbox/mailbox-fields'
import type { LineValues } from './line-values'

/** The voicemail settings of a line. They are hidden while voicemail is off. */
export function MailboxSection({ form, pbxId }: { form: FieldsForm<LineValues>; pbxId: number }) {
  const { t } = useTranslation()
  return (
    <DetailSection title={t('extensions.edit.line.voicemailOptions')}>
      <div className={styles.switches}>
        <SwitchField
          form={form}
          name="voicemail_enabled"
          label={t('extensions.edit.line.voicemailEnabled')}
        />
      </div>
      {form.values.voicemail_enabled && (
        <>
          <MailboxAccessFields form={form} />
          <NotificationFields form={form} />
          <GreetingFields form={form} pbxId={pbxId} />
        </>
      )}
    </DetailSection>
  )
}
