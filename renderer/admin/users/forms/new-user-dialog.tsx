import { useMutation, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showRejectionToast } from '@/core/announcements/rejection-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import type { NewUser } from '@/core/service/users'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { useRecordForm } from '@/ui/fields/record-form'
import {
  applySelectionChanges,
  NO_SELECTION_CHANGES,
  type SelectionChanges,
} from '@/ui/fields/selection-changes'
import { findRecordDetails } from '@/ui/list/record-page'
import { getUserRejectionTexts } from '../rejection-texts'
import { createUser, rolesQuery } from '../users-queries'
import { AccountFields } from './account-fields'
import { type AccountValues, checkAccount, NEW_ACCOUNT } from './account-values'
import { MembershipFields } from './membership-fields'
import { checkMembership, type MembershipValues, NEW_MEMBERSHIP, toNewMembership } from './membership-values'
import { RoleField } from './role-field'
import { listRoleOptions } from './roles'
import { UserGroupsField } from './user-groups-field'

type NewUserValues = AccountValues & MembershipValues & { pbx_user_groups: SelectionChanges }

const NEW_USER: NewUserValues = { ...NEW_ACCOUNT, ...NEW_MEMBERSHIP, pbx_user_groups: NO_SELECTION_CHANGES }
const SHORTEST_USERNAME = 4

interface NewUserDialogProps {
  /** The PBX that the user joins. */
  pbxId: number
  open: boolean
  onClose: () => void
  onCreated: (userId: number) => void
}

export function NewUserDialog({ pbxId, open, onClose, onCreated }: NewUserDialogProps) {
  const { t } = useTranslation()
  const roles = useQuery({ ...rolesQuery(), enabled: open })
  const options = listRoleOptions(roles.data ?? [])
  const least = options.find(({ name }) => name === 'Portal Limited')
  const creation = useMutation({
    mutationFn: createUser,
    onSuccess: (_user, { first_name: firstName, last_name: lastName }) => {
      const description = t('users.toast.userCreated.description', { firstName, lastName })
      showSuccessToast({ message: t('users.toast.userCreated.title'), description })
    },
    onError: failure =>
      showRejectionToast(failure, {
        title: t('users.toast.userCreateError.title'),
        ...getUserRejectionTexts(),
      }),
  })
  const form = useRecordForm({
    saved: { ...NEW_USER, role: least?.id ?? null },
    check: values => ({
      ...checkAccount(t, values, options),
      ...checkMembership(t, values),
      username:
        values.username.trim().length < SHORTEST_USERNAME
          ? t('users.form.error.usernameMinLength')
          : undefined,
    }),
    save: values => creation.mutateAsync(toNewUser(values, pbxId)),
    onSaved: ({ id }) => {
      onClose()
      onCreated(id)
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
      finalFocusEl={() => (creation.isSuccess ? findRecordDetails() : null)}
      onClose={onClose}
    >
      <AccountFields form={form} isNew />
      <RoleField
        queries={[roles]}
        options={options}
        value={form.values.role}
        onChange={role => form.change({ role })}
        error={form.findError('role')}
      />
      <MembershipFields form={form} pbxId={pbxId} />
      <UserGroupsField
        pbxId={pbxId}
        stored={[]}
        ticks={form.values.pbx_user_groups}
        onChange={pbx_user_groups => form.change({ pbx_user_groups })}
        error={form.findError('pbx_user_groups')}
      />
    </FormDialog>
  )
}

function toNewUser(values: NewUserValues, pbxId: number): NewUser {
  const { first_name, last_name, username, is_staff, is_superuser, role, pbx_user_groups } = values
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
    ...toNewMembership(values),
    ...(pbx_user_groups.size > 0 && { pbx_user_groups: applySelectionChanges([], pbx_user_groups) }),
  }
}
