/*
 * Once opened, the dialog loads the account, picks the membership on the given PBX from it and
 * fills the form. Groups are held in the form as changes, not as ids, and are applied on saving to
 * ids obtained at that moment. Changed settings and groups then go out in one update.
 */
import { useMutation, useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { userGroupsQuery } from '@/core/records/user-groups'
import { FormDialog } from '@/ui/dialog/form-dialog'
import { useRecordForm } from '@/ui/fields/record-form'
import {
  applySelectionChanges,
  NO_SELECTION_CHANGES,
  type SelectionChanges,
} from '@/ui/fields/selection-changes'
import { getUserErrorToastOptions } from '../user-error-toast-options'
import { updatePbxUser, userAccountQuery } from '../users-queries'
import { fetchGroupIdsOfUser, findGroupIdsOfUser } from './groups-of-user'
import { PbxMembershipFields } from './membership-fields'
import {
  NEW_PBX_MEMBERSHIP_FORM_VALUES,
  type PbxMembershipFormValues,
  toPbxMembershipFormValues,
  toPbxMembershipUpdateBody,
  validatePbxMembership,
} from './membership-values'
import { UserGroupsField } from './user-groups-field'

interface EditedMembership extends PbxMembershipFormValues {
  user_groups: SelectionChanges
}

interface EditPbxMembershipDialogProps {
  userId: number
  pbxId: number
  open: boolean
  onClose: () => void
}

/** Edits the settings of a user on one PBX. */
export function EditPbxMembershipDialog({ userId, pbxId, open, onClose }: EditPbxMembershipDialogProps) {
  const { t } = useTranslation()
  // Each membership card mounts its own copy of this dialog, so `enabled: open` keeps the closed
  // ones from fetching.
  const account = useQuery({ ...userAccountQuery(userId), enabled: open })
  // Undefined until the account has loaded, and also if the user has no membership on this PBX.
  // The form then holds the values for a new membership.
  const membership = account.data?.pbx_users?.find(entry => entry.pbx_id === pbxId)
  const groups = useQuery({ ...userGroupsQuery(pbxId), enabled: open })
  // Some responses lack the user's groups. They are then read from the list of groups, if it is complete.
  const groupIds = membership?.user_groups ?? findGroupIdsOfUser(userId, groups.data)
  const update = useMutation({
    // Untouched groups leave `groupChanges` undefined, and the body has no `user_groups`.
    // Otherwise the changes are applied to newly obtained ids, because `groupIds` may be undefined
    // or out of date by now: if the user is in groups 4 and 7, removing 4 and adding 9 sends 7 and
    // 9. If getting the ids fails, the mutation fails before anything is updated.
    mutationFn: async ({ user_groups: groupChanges, ...changes }: Partial<EditedMembership>) =>
      updatePbxUser(pbxId, userId, {
        ...toPbxMembershipUpdateBody(changes),
        ...(groupChanges && {
          user_groups: applySelectionChanges(await fetchGroupIdsOfUser(userId, pbxId), groupChanges),
        }),
      }),
    onSuccess: () => showSuccessToast({ message: t('users.toast.pbxUpdated.title') }),
    onError: failure =>
      showApiErrorToast(failure, { title: t('users.toast.error'), ...getUserErrorToastOptions() }),
  })
  const form = useRecordForm<EditedMembership>({
    saved: {
      ...(membership ? toPbxMembershipFormValues(membership) : NEW_PBX_MEMBERSHIP_FORM_VALUES),
      user_groups: NO_SELECTION_CHANGES,
    },
    validate: values => validatePbxMembership(t, values),
    // Passes on the changed fields instead of all values, so settings that were left alone are not
    // part of the update.
    save: (_values, changes) => update.mutateAsync(changes),
    onSaved: onClose,
  })
  return (
    <FormDialog
      open={open}
      maxWidth="32.5rem"
      title={t('users.pbxUserForm.titleEdit')}
      description={membership?.pbx_name}
      form={form}
      queries={[account]}
      saveLabel={t('users.pbxUserForm.submitEdit')}
      cancelLabel={t('users.pbxUserForm.cancel')}
      onClose={onClose}
    >
      <PbxMembershipFields form={form} pbxId={pbxId} />
      <UserGroupsField
        pbxId={pbxId}
        groupIds={groupIds}
        selectionChanges={form.values.user_groups}
        onChange={user_groups => form.change({ user_groups })}
        error={form.getError('user_groups')}
      />
    </FormDialog>
  )
}
