/*
 * Shows the form that creates a user together with their membership in one PBX, using a single
 * request. The account, membership, role and group values live in one flat record form that starts
 * from `NEW_USER`. Saving checks them, converts them with `toNewUser` and runs the mutation, which
 * reports the result as a toast. After a successful save the dialog closes first, and then the
 * parent learns the new id if the response has one.
 */
import { useMutation, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import type { NewUser } from '@/core/service/users'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { useRecordForm } from '@/ui/fields/record-form'
import {
  applySelectionChanges,
  NO_SELECTION_CHANGES,
  type SelectionChanges,
} from '@/ui/fields/selection-changes'
import { findRecordDetailsPanel } from '@/ui/list/record-list-with-details'
import { getUserErrorToastOptions } from '../user-error-toast-options'
import { assignableRolesQuery, createUser } from '../users-queries'
import { UserAccountFields } from './account-fields'
import {
  NEW_USER_ACCOUNT_FORM_VALUES,
  type UserAccountFormValues,
  validateUserAccount,
} from './account-values'
import { PbxMembershipFields } from './membership-fields'
import {
  NEW_PBX_MEMBERSHIP_FORM_VALUES,
  type PbxMembershipFormValues,
  toNewPbxMembershipBody,
  validatePbxMembership,
} from './membership-values'
import { RoleField } from './role-field'
import { getUserRoleOptions } from './roles'
import { UserGroupsField } from './user-groups-field'

/**
 * Flat, so that the same form object serves the account fields and the membership fields. The
 * groups are held as changes to an empty selection, not as ids.
 */
type NewUserValues = UserAccountFormValues & PbxMembershipFormValues & { pbx_user_groups: SelectionChanges }

const NEW_USER: NewUserValues = {
  ...NEW_USER_ACCOUNT_FORM_VALUES,
  ...NEW_PBX_MEMBERSHIP_FORM_VALUES,
  pbx_user_groups: NO_SELECTION_CHANGES,
}
/**
 * Compared with the trimmed length, so "abc" followed by a space counts as 3 and is rejected.
 */
const MIN_USERNAME_LENGTH = 4

interface NewUserDialogProps {
  /** The PBX that the user joins. */
  pbxId: number
  open: boolean
  onClose: () => void
  /**
   * Called after `onClose`, and skipped if the response has no id.
   */
  onCreated: (userId: number) => void
}

export function NewUserDialog({ pbxId, open, onClose, onCreated }: NewUserDialogProps) {
  const { t } = useTranslation()
  // The roles are not requested until the dialog is open.
  const roles = useQuery({ ...assignableRolesQuery(), enabled: open })
  const options = getUserRoleOptions(roles.data ?? [])
  // Undefined until the roles have loaded, or if no record stands for this name. The comparison
  // can be exact because options carry the fixed names, not those of the records.
  const defaultRole = options.find(({ name }) => name === 'Portal Limited')
  const creation = useMutation({
    mutationFn: createUser,
    // The names come from the submitted body because the response can be empty.
    onSuccess: (_user, { first_name: firstName, last_name: lastName }) => {
      const description = t('users.toast.userCreated.description', { firstName, lastName })
      showSuccessToast({ message: t('users.toast.userCreated.title'), description })
    },
    onError: failure =>
      showApiErrorToast(failure, {
        title: t('users.toast.userCreateError.title'),
        ...getUserErrorToastOptions(),
      }),
  })
  // `saved` is rebuilt on each render, so the initial role changes from null to the default id
  // once the roles arrive.
  const form = useRecordForm({
    saved: { ...NEW_USER, role: defaultRole?.id ?? null },
    // The order matters: `username` comes last and replaces a result that the validators return
    // under the same key, even with `undefined`.
    validate: values => ({
      ...validateUserAccount(t, values, options),
      ...validatePbxMembership(t, values),
      username:
        values.username.trim().length < MIN_USERNAME_LENGTH
          ? t('users.form.error.usernameMinLength')
          : undefined,
    }),
    // `mutateAsync` returns a promise that rejects on failure, which lets the form wait for the
    // outcome.
    save: values => creation.mutateAsync(toNewUser(values, pbxId)),
    onSaved: user => {
      onClose()
      if (user?.id) onCreated(user.id)
    },
  })
  return (
    <FormDialog
      open={open}
      maxWidth="42rem"
      title={t('users.form.heading.newUser')}
      form={form}
      saveLabel={t('users.form.button.createUser')}
      cancelLabel={t('users.form.button.cancel')}
      note={form.isBlocked && t('users.form.error.fillRequired')}
      finalFocusEl={() => (creation.isSuccess ? findRecordDetailsPanel() : null)}
      onClose={onClose}
    >
      <UserAccountFields form={form} isNew />
      <RoleField
        queries={[roles]}
        options={options}
        value={form.values.role}
        onChange={role => form.change({ role })}
        error={form.getError('role')}
      />
      <PbxMembershipFields form={form} pbxId={pbxId} />
      <UserGroupsField
        pbxId={pbxId}
        groupIds={[]}
        selectionChanges={form.values.pbx_user_groups}
        onChange={pbx_user_groups => form.change({ pbx_user_groups })}
        error={form.getError('pbx_user_groups')}
      />
    </FormDialog>
  )
}

/**
 * Optional values that are empty or false are left out, but `role` is sent even if it is null.
 * Groups are included only if the selection was changed, as the ids that result from applying the
 * changes to an empty list.
 */
function toNewUser(values: NewUserValues, pbxId: number): NewUser {
  const { first_name, last_name, username, is_staff, is_superuser, role, pbx_user_groups } = values
  // Trimmed before the check below, so an email of only spaces is omitted.
  const email = values.email.trim()
  return {
    first_name,
    last_name,
    username,
    pbx: pbxId,
    ...(email && { email }),
    ...(is_staff && { is_staff }),
    role,
    ...(is_superuser && { is_superuser }),
    ...toNewPbxMembershipBody(values),
    ...(pbx_user_groups.size > 0 && { pbx_user_groups: applySelectionChanges([], pbx_user_groups) }),
  }
}
