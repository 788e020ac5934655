import { useMutation } from '@tanstack/react-query'
import { memo, useCallback, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showInfoToast, showSuccessToast } from '@/core/announcements/toasts'
import { invalidateRecords } from '@/core/records/changes'
import { isEveryoneGroup } from '@/core/records/user-groups'
import type { UserGroup } from '@/core/service/user-groups'
import type { UserAccount } from '@/core/service/users'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { Modal } from '@/ui/dialog/modal'
import { UnsavedChangesGuard } from '@/ui/dialog/unsaved-changes-dialog'
import { Checkbox } from '@/ui/fields/checkbox'
import { getUserFullName } from '../user-name'
import styles from './edit-call-permissions-dialog.module.css'
import {
  findGroupsWithChangedMembership,
  type GroupMembershipChanges,
  GroupUpdateError,
  isGroupSelected,
  saveGroupMemberships,
} from './save-permissions'

interface EditCallPermissionsDialogProps {
  open: boolean
  user: UserAccount
  pbx: { id: number; name: string }
  groups: readonly UserGroup[]
  onClose: () => void
}

/** Selects the groups of a user on one PBX. They decide where the user may call. */
export function EditCallPermissionsDialog({
  open,
  user,
  pbx,
  groups,
  onClose,
}: EditCallPermissionsDialogProps) {
  const { t } = useTranslation()
  // Contains only the changes made here. All other checkboxes show the latest data of the groups.
  const [membershipChanges, setMembershipChanges] = useState<GroupMembershipChanges>(new Map())
  const changeMembership = useCallback(
    (groupId: number, isMember: boolean) =>
      setMembershipChanges(known => new Map(known).set(groupId, isMember)),
    [],
  )
  const mutation = useMutation({
    mutationFn: (changedGroups: UserGroup[]) =>
      saveGroupMemberships(changedGroups, user.id, membershipChanges),
    onSuccess: () => {
      onClose()
      showSuccessToast({ message: t('users.toast.phonePermissionsUpdated.title') })
    },
    onError: failure =>
      showApiErrorToast(failure instanceof GroupUpdateError ? failure.cause : failure, {
        title:
          failure instanceof GroupUpdateError
            ? t('users.toast.updateGroupFailed', { name: failure.group.name })
            : t('users.toast.phonePermissionsUpdateError.title'),
        defaultDescription: t('users.toast.phonePermissionsUpdateError.fallback'),
      }),
    onSettled: () => void invalidateRecords('userGroup'),
  })
  const save = () => {
    const changedGroups = findGroupsWithChangedMembership(groups, user.id, membershipChanges)
    if (changedGroups.length > 0) return mutation.mutate(changedGroups)
    onClose()
    showInfoToast({ message: t('users.toast.noPhonePermissionChanges.title') })
  }
  const userName = getUserFullName(user) || user.username || t('users.toast.defaultUserName')
  return (
    <Modal
      open={open}
      onClose={onClose}
      closeDisabled={mutation.isPending}
      onExitComplete={() => setMembershipChanges(new Map())}
      maxWidth="760px"
      title={t('users.editPhonePermissions.title', { userName })}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} disabled={mutation.isPending} onClick={onClose}>
            {t('users.editPhonePermissions.close')}
          </VantriButton>
          <VantriButton isLoading={mutation.isPending} onClick={save}>
            {t('users.editPhonePermissions.submit')}
          </VantriButton>
        </>
      }
    >
      {open && membershipChanges.size > 0 && <UnsavedChangesGuard />}
      <p className={styles.pbx}>{t('users.editPhonePermissions.pbxLabel', { pbxName: pbx.name })}</p>
      <GroupCheckboxes
        groups={groups}
        userId={user.id}
        membershipChanges={membershipChanges}
        isDisabled={mutation.isPending}
        onMembershipChange={changeMembership}
      />
    </Modal>
  )
}

interface GroupCheckboxesProps {
  groups: readonly UserGroup[]
  userId: number
  membershipChanges: GroupMembershipChanges
  isDisabled: boolean
  onMembershipChange: (groupId: number, isMember: boolean) => void
}

function GroupCheckboxes({
  groups,
  userId,
  membershipChanges,
  isDisabled,
  onMembershipChange,
}: GroupCheckboxesProps) {
  const { t } = useTranslation()
  if (groups.length === 0) return <p>{t('users.editPhonePermissions.noGroups')}</p>
  const selected = groups.filter(group => isGroupSelected(group, userId, membershipChanges)).length
  return (
    <fieldset className={styles.groups} disabled={isDisabled}>
      <legend>{t('users.editPhonePermissions.groups')}</legend>
      <ul>
        {groups.map(group => (
          <GroupCheckbox
            key={group.id}
            group={group}
            isMember={isGroupSelected(group, userId, membershipChanges)}
            onMembershipChange={onMembershipChange}
          />
        ))}
      </ul>
      <p role="status" className={styles.count}>
        {t('users.editPhonePermissions.selectedCount', { selected, total: groups.length })}
      </p>
    </fieldset>
  )
}

interface GroupCheckboxProps extends Pick<GroupCheckboxesProps, 'onMembershipChange'> {
  group: UserGroup
  isMember: boolean
}

/** Memoized, because a PBX can have a thousand groups and a click changes only one. */
const GroupCheckbox = memo(function GroupCheckbox({
  group,
  isMember,
  onMembershipChange,
}: GroupCheckboxProps) {
  const { t } = useTranslation()
  const isLocked = isEveryoneGroup(group)
  return (
    <li>
      <Checkbox
        checked={isMember}
        disabled={isLocked}
        onCheckedChange={isChecked => onMembershipChange(group.id, isChecked)}
      >
        {group.name} {isLocked && t('users.editPhonePermissions.required')}
      </Checkbox>
    </li>
  )
})
