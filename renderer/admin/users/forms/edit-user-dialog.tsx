/*
 * Edits the account and the role of a user in one form. Opening it enables three queries: the
 * account, the roles that can be assigned and the roles the user has. Both role lists are combined
 * into options, and the one matching the user's present role becomes the form's initial role. A
 * successful save puts the returned account into the cache before the dialog closes.
 */
import { useMutation, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { updateCachedRecord } from '@/core/cache/saved-record'
import type { UserAccountChanges } from '@/core/service/users'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { useRecordForm } from '@/ui/fields/record-form'
import { getUserErrorToastOptions } from '../user-error-toast-options'
import { assignableRolesQuery, rolesOfUserQuery, updateUser, userAccountQuery } from '../users-queries'
import { UserAccountFields } from './account-fields'
import {
  NEW_USER_ACCOUNT_FORM_VALUES,
  toUserAccountChanges,
  toUserAccountFormValues,
  validateUserAccount,
} from './account-values'
import { RoleField } from './role-field'
import { findAssignedRoleOption, getUserRoleOptions } from './roles'

interface EditUserDialogProps {
  userId: number
  open: boolean
  onClose: () => void
}

export function EditUserDialog({ userId, open, onClose }: EditUserDialogProps) {
  const { t } = useTranslation()
  const account = useQuery({ ...userAccountQuery(userId), enabled: open })
  const roles = useQuery({ ...assignableRolesQuery(), enabled: open })
  const assignedRolesQuery = useQuery({ ...rolesOfUserQuery(userId), enabled: open })
  const assignedRoles = assignedRolesQuery.data ?? []
  // An empty list counts as loaded. The difference matters to `validateUserAccount`, which gives
  // an error for `[]` but none for `undefined`. Both queries are needed, since the options are
  // built from both.
  const haveRolesLoaded = roles.data !== undefined && assignedRolesQuery.data !== undefined
  const options = getUserRoleOptions(roles.data ?? [], assignedRoles)
  // If no option matches, the form's role is `null` and the role field gets a text through
  // `unlistedRole` instead: the type of the first assigned role, else its name, else the role in
  // the account.
  const assignedOption = findAssignedRoleOption(options, assignedRoles, account.data?.role ?? '')
  const update = useMutation({
    mutationFn: (changes: UserAccountChanges) => updateUser(userId, changes),
    // React Query waits for this promise before `mutateAsync` resolves. The cache therefore has
    // the saved account by the time `onSaved` closes the dialog, and the page behind it can show
    // the new data.
    onSuccess: async saved => {
      await updateCachedRecord(userAccountQuery(userId).queryKey, saved)
      showSuccessToast({ message: t('users.toast.userUpdated.title') })
    },
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('users.toast.userUpdateError.title'),
        ...getUserErrorToastOptions(),
      }),
  })
  // The saved values change as the queries finish: they are blank at first, then come from the
  // account, and `role` goes from `null` to an id once a matching option is found.
  const form = useRecordForm({
    saved: account.data
      ? toUserAccountFormValues(account.data, assignedOption)
      : NEW_USER_ACCOUNT_FORM_VALUES,
    // The role is not checked until its options have loaded, so that all other fields can be saved.
    validate: values => validateUserAccount(t, values, haveRolesLoaded ? options : undefined),
    // Changing the first name to "Ann" and typing only spaces as the email address sends just
    // `first_name`, because the conversion drops a blank address.
    save: (_values, changes) => update.mutateAsync(toUserAccountChanges(changes)),
    onSaved: onClose,
  })
  return (
    <FormDialog
      open={open}
      maxWidth="42rem"
      title={t('users.form.heading.editUser')}
      form={form}
      queries={[account]}
      saveLabel={t('users.form.button.saveChanges')}
      cancelLabel={t('users.form.button.cancel')}
      note={form.isBlocked && t('users.form.error.fillRequired')}
      onClose={onClose}
    >
      <UserAccountFields form={form} hasEmail={Boolean(account.data?.email)} />
      <RoleField
        queries={[roles, assignedRolesQuery]}
        options={options}
        value={form.values.role}
        onChange={role => form.change({ role })}
        error={form.getError('role')}
        unlistedRole={
          assignedOption
            ? undefined
            : assignedRoles[0]?.type || assignedRoles[0]?.name || account.data?.role || undefined
        }
      />
    </FormDialog>
  )
}
