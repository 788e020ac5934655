import type { TFunction } from 'i18next'
import type { AccountChanges, UserAccount } from '@/core/service/users'
import type { RoleOption } from './roles'

/** Somebody's account as a form holds it, by the names that the service gives the fields. */
export interface AccountValues {
  first_name: string
  last_name: string
  username: string
  email: string
  is_staff: boolean
  is_superuser: boolean
  /** The id of an option; none where nothing is chosen, and where the role is none of the options. */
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

/** What is still missing, by field. */
export function checkAccount(t: TFunction, values: AccountValues, roles: readonly RoleOption[] | undefined) {
  return {
    first_name: values.first_name.trim() ? undefined : t('users.form.error.firstNameRequired'),
    last_name: values.last_name.trim() ? undefined : t('users.form.error.lastNameRequired'),
    role: roles?.length !== 0 ? undefined : t('users.form.field.roleUnavailableHelper'),
  }
}

/** Only what somebody has changed: another administrator may have changed the rest meanwhile. */
export function toAccountChanges({ username: _, email, ...changes }: Partial<AccountValues>): AccountChanges {
  return { ...changes, ...(email?.trim() && { email: email.trim() }) }
}
