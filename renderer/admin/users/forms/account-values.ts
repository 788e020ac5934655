import type { TFunction } from 'i18next'
import type { UserAccount, UserAccountChanges } from '@/core/service/users'
import type { UserRoleOption } from './roles'

/** The values of the account form, named like the fields of the service. */
export interface UserAccountFormValues {
  first_name: string
  last_name: string
  username: string
  email: string
  is_staff: boolean
  is_superuser: boolean
  /** The id of an option, or `null` if none is selected or the user's role is not an option. */
  role: number | null
}

export const NEW_USER_ACCOUNT_FORM_VALUES: UserAccountFormValues = {
  first_name: '',
  last_name: '',
  username: '',
  email: '',
  is_staff: false,
  is_superuser: false,
  role: null,
}

export function toUserAccountFormValues(
  account: UserAccount,
  role: UserRoleOption | undefined,
): UserAccountFormValues {
  const { first_name, last_name, username, email, is_staff, is_superuser } = account
  return {
    first_name: first_name ?? '',
    last_name: last_name ?? '',
    username,
    email: email ?? '',
    is_staff,
    is_superuser,
    role: role?.id ?? null,
  }
}

/** Returns the errors by field. */
export function validateUserAccount(
  t: TFunction,
  values: UserAccountFormValues,
  roles: readonly UserRoleOption[] | undefined,
) {
  return {
    first_name: values.first_name.trim() ? undefined : t('users.form.error.firstNameRequired'),
    last_name: values.last_name.trim() ? undefined : t('users.form.error.lastNameRequired'),
    role: roles?.length !== 0 ? undefined : t('users.form.field.roleUnavailableHelper'),
  }
}

/** Converts the changed fields. Leaves out the username, which can't be changed, and an empty email address. */
export function toUserAccountChanges({
  username: _,
  email,
  ...changes
}: Partial<UserAccountFormValues>): UserAccountChanges {
  return { ...changes, ...(email?.trim() && { email: email.trim() }) }
}
