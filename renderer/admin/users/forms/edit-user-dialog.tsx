import { useMutation, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showRejectionToast } from '@/core/announcements/rejection-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { updateCachedRecord } from '@/core/cache/saved-record'
import type { AccountChanges } from '@/core/service/users'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { useRecordForm } from '@/ui/fields/record-form'
import { getUserRejectionTexts } from '../rejection-texts'
import { assignedRolesQuery, rolesQuery, updateUser, userQuery } from '../users-queries'
import { AccountFields } from './account-fields'
import { checkAccount, NEW_ACCOUNT, toAccountChanges, toAccountValues } from './account-values'
import { RoleField } from './role-field'
import { findHeldOption, listRoleOptions } from './roles'

interface EditUserDialogProps {
  userId: number
  open: boolean
  onClose: () => void
}

export function EditUserDialog({ userId, open, onClose }: EditUserDialogProps) {
  const { t } = useTranslation()
  const account = useQuery({ ...userQuery(userId), enabled: open })
  const roles = useQuery({ ...rolesQuery(), enabled: open })
  const assigned = useQuery({ ...assignedRolesQuery(userId), enabled: open })
  const held = assigned.data ?? []
  const areRolesKnown = roles.data !== undefined && assigned.data !== undefined
  const options = listRoleOptions(roles.data ?? [], held)
  const heldOption = findHeldOption(options, held, account.data?.role ?? '')
  const update = useMutation({
    mutationFn: (changes: AccountChanges) => updateUser(userId, changes),
    onSuccess: async saved => {
      await updateCachedRecord(userQuery(userId).queryKey, saved)
      showSuccessToast({ message: t('users.toast.userUpdated.title') })
    },
    onError: failure =>
      showRejectionToast(failure, {
        title: t('users.toast.userUpdateError.title'),
        ...getUserRejectionTexts(),
      }),
  })
  const form = useRecordForm({
    saved: account.data ? toAccountValues(account.data, heldOption) : NEW_ACCOUNT,
    // The role is not checked until its options have loaded, so that all other fields can be saved.
    check: values => checkAccount(t, values, areRolesKnown ? options : undefined),
    save: (_values, changes) => update.mutateAsync(toAccountChanges(changes)),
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
      <AccountFields form={form} hasEmail={Boolean(account.data?.email)} />
      <RoleField
        queries={[roles, assigned]}
        options={options}
        value={form.values.role}
        onChange={role => form.change({ role })}
        error={form.findError('role')}
        otherRole={heldOption ? undefined : held[0]?.type || held[0]?.name || account.data?.role || undefined}
      />
    </FormDialog>
  )
}
