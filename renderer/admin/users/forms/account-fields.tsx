/*
 * Renders the inputs for a user's account, both for a new user and for an existing one. No values
 * are held here: each input reads from `form.values` and reports an edit through `form.change`
 * with just its own field. The checkboxes for staff are a separate component on the same form
 * state, shown depending on the session's roles. The form's `role` value has no input here.
 */
import { useTranslation } from 'react-i18next'
import { getRoleInfo } from '@/core/session/roles'
import { useUserSession } from '@/core/session/use-user-session'
import { Checkbox } from '@/ui/fields/checkbox'
import { FormField } from '@/ui/fields/form-field'
import type { RecordFormState } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import styles from './account-fields.module.css'
import type { UserAccountFormValues } from './account-values'

interface UserAccountFieldsProps {
  /**
   * Reduced to what the inputs need. Saving is left to the dialog that owns the form.
   */
  form: Pick<RecordFormState<UserAccountFormValues>, 'values' | 'change' | 'getError'>
  /**
   * Makes the username editable and required. For an existing user it is disabled, in line with
   * `toUserAccountChanges`, which leaves the username out of an update.
   */
  isNew?: boolean
  /** Whether the user already has an email address. It can't be changed then. */
  hasEmail?: boolean
}

/** The account of a user. Autocomplete is off, because the browser would suggest the administrator's own data. */
export function UserAccountFields({ form, isNew = false, hasEmail = false }: UserAccountFieldsProps) {
  const { t } = useTranslation()
  const { values, change, getError } = form
  // The length limit is on the inputs, but blank names are caught by `validateUserAccount`: two
  // spaces trim to nothing and give an error.
  return (
    <>
      <FormField label={t('users.form.field.firstName')} required error={getError('first_name')}>
        <VantriInput
          maxLength={50}
          autoComplete="off"
          value={values.first_name}
          onChange={event => change({ first_name: event.currentTarget.value })}
        />
      </FormField>
      <FormField label={t('users.form.field.lastName')} required error={getError('last_name')}>
        <VantriInput
          maxLength={50}
          autoComplete="off"
          value={values.last_name}
          onChange={event => change({ last_name: event.currentTarget.value })}
        />
      </FormField>
      <FormField
        label={t('users.form.field.username')}
        required={isNew}
        disabled={!isNew}
        help={isNew && t('users.form.field.usernameHelper')}
        error={getError('username')}
      >
        <VantriInput
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          value={values.username}
          onChange={event => change({ username: event.currentTarget.value })}
        />
      </FormField>
      <FormField
        label={t('users.form.field.email')}
        disabled={hasEmail}
        help={!hasEmail && t('users.form.field.emailHelper')}
        error={getError('email')}
      >
        <VantriInput
          type="email"
          autoComplete="off"
          value={values.email}
          onChange={event => change({ email: event.currentTarget.value })}
        />
      </FormField>
      <StaffFields form={form} />
    </>
  )
}

/** Only staff of the service can make other users staff. */
function StaffFields({ form }: Pick<UserAccountFieldsProps, 'form'>) {
  const { t } = useTranslation()
  // These are the roles of the administrator who is signed in. Those of the user being edited are
  // in `values.is_staff` and `values.is_superuser`.
  const isStaff = useUserSession(session => getRoleInfo(session.userRoles).isVantriStaff)
  const isSuperuser = useUserSession(session => getRoleInfo(session.userRoles).isSuperuser)
  // This return must stay below the hooks, because React needs the same hooks in the same order on
  // each render. While the checkboxes are hidden, both flags keep the values the form started
  // with.
  if (!isStaff) return null
  const { values, change, getError } = form
  // The error for `is_superuser` is outside the condition for its checkbox, so staff who can't see
  // that checkbox still see the error. The paragraph is rendered even without an error, because
  // screen readers announce text more reliably when it is put into an alert that already exists.
  return (
    <div data-wide className={styles.staff}>
      <Checkbox checked={values.is_staff} onCheckedChange={is_staff => change({ is_staff })}>
        {t('users.form.field.isStaff')}
      </Checkbox>
      <div className={styles.help}>
        {t('users.form.field.staffHelperIntro')}
        <ul>
          <li>{t('users.form.field.staffHelperBullet1')}</li>
          <li>{t('users.form.field.staffHelperBullet2')}</li>
          <li>{t('users.form.field.staffHelperBullet3')}</li>
        </ul>
      </div>
      {isSuperuser && (
        <Checkbox checked={values.is_superuser} onCheckedChange={is_superuser => change({ is_superuser })}>
          {t('users.form.field.isSuperuser')}
        </Checkbox>
      )}
      <p role="alert" className={styles.error}>
        {getError('is_superuser')}
      </p>
    </div>
  )
}
