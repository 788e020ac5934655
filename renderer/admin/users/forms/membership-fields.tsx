/*
 * Renders the inputs for the fax title, fax email, fax number and PIN of one membership. It keeps
 * no state of its own: the inputs read from `form.values` and report an edit as a partial change
 * with a single key. All values are strings here, even the PIN, which becomes a number only when
 * the request body is built.
 */
import { useTranslation } from 'react-i18next'
import { FormField } from '@/ui/fields/form-field'
import type { RecordFormState } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { FaxNumberField } from './fax-number-field'
import type { PbxMembershipFormValues } from './membership-values'

interface PbxMembershipFieldsProps {
  /**
   * Narrowed to what the inputs use, so a form with more values fits as well, such as the one of
   * `NewUserDialog`.
   */
  form: Pick<RecordFormState<PbxMembershipFormValues>, 'values' | 'change' | 'getError'>
  /**
   * While this is undefined, only the fax number is disabled. The other inputs can still be
   * edited.
   */
  pbxId: number | undefined
}

/** The settings that a user has separately on each PBX. */
export function PbxMembershipFields({ form, pbxId }: PbxMembershipFieldsProps) {
  const { t } = useTranslation()
  const { values, change, getError } = form
  // Non-digits are dropped from the PIN on each change, so pasting "12-34" stores "1234".
  return (
    <>
      <FormField label={t('users.pbxUserForm.faxTitleLabel')} error={getError('fax_title')}>
        <VantriInput
          placeholder={t('users.pbxUserForm.faxTitlePlaceholder')}
          value={values.fax_title}
          onChange={event => change({ fax_title: event.currentTarget.value })}
        />
      </FormField>
      <FormField label={t('users.pbxUserForm.sendingFaxEmailLabel')} error={getError('sending_fax_email')}>
        <VantriInput
          type="email"
          placeholder={t('users.pbxUserForm.sendingFaxEmailPlaceholder')}
          value={values.sending_fax_email}
          onChange={event => change({ sending_fax_email: event.currentTarget.value })}
        />
      </FormField>
      <FaxNumberField
        pbxId={pbxId}
        value={values.sending_fax_number}
        onChange={number => change({ sending_fax_number: number })}
        error={getError('sending_fax_number')}
      />
      <FormField label={t('users.pbxUserForm.pinLabel')} error={getError('pin')}>
        <VantriInput
          inputMode="numeric"
          // The browser would store the PIN and suggest it for the next user.
          autoComplete="off"
          placeholder={t('users.pbxUserForm.pinPlaceholder')}
          value={values.pin}
          // The service expects a number, so a PIN with other characters would be lost.
          onChange={event => change({ pin: event.currentTarget.value.replace(/\D/g, '') })}
        />
      </FormField>
    </>
  )
}
