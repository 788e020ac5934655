import { useTranslation } from 'react-i18next'
import { DetailSection } from '@/ui/card/detail-section'
import { type FormBinding, SwitchField } from '@/ui/fields/form-fields'
import styles from '../extension-forms.module.css'
import {
  BasicVoicemailFields,
  VoicemailGreetingFields,
  VoicemailNotificationFields,
} from '../mailbox/voicemail-fields'
import type { LineFormValues } from './line-values'

/** The voicemail settings of a line. They are hidden while voicemail is off. */
export function LineVoicemailSection({ form, pbxId }: { form: FormBinding<LineFormValues>; pbxId: number }) {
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
          <BasicVoicemailFields form={form} />
          <VoicemailNotificationFields form={form} />
          <VoicemailGreetingFields form={form} pbxId={pbxId} />
        </>
      )}
    </DetailSection>
  )
}
