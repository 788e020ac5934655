import type { TFunction } from 'i18next'
import type { AccountChanges, UserAccount } from '@/core/service/users'
import type { RoleOption } from './roles'

/** The values of the account form, named like the fields of the service. */
export interface AccountValues {
  first_name: string
  last_name: string
  username: string
  email: string
  is_staff: boolean
  is_superuser: boolean
  /** The id of an option, or `null` if none is selected or the user's role is not an option. */
  role: number | null
}

export const NEW_ACCOUNT: AccountValues = {
  first_name: '',
  last_name: '',
  username: '',
  email: '',
  is_staff: false,
  is_superuser: false,
  role: null,
}

export function toAccountValues(account: UserAccount, role: RoleOption | undefined): AccountValues {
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
export function checkAccount(t: TFunction, values: AccountValues, roles: readonly RoleOption[] | undefined) {
  return {
    first_name: values.first_name.trim() ? undefined : t('users.form.error.firstNameRequired'),
    last_name: values.last_name.trim() ? undefined : t('users.form.error.lastNameRequired'),
    role: roles?.length !== 0 ? undefined : t('users.form.field.roleUnavailableHelper'),
  }
}

/** Returns only the changed fields, because another administrator may have changed the others. */
export function toAccountChanges({ username: _, email, ...changes }: Partial<AccountValues>): AccountChanges {
  return { ...changes, ...(email?.trim() && { email: email.trim() }) }
}
