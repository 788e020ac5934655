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
import { Checkbox } from '@/ui/fields/checkbox'
import { getUserFullName } from '../user-name'
import styles from './edit-permissions-dialog.module.css'
import {
  findChangedGroups,
  type GroupMembershipChanges,
  GroupUpdateError,
  isGroupSelected,
  saveGroupMemberships,
} from './save-permissions'

interface EditPermissionsDialogProps {
  open: boolean
  user: UserAccount
  pbx: { id: number; name: string }
  groups: readonly UserGroup[]
  onClose: () => void
}

export function EditPermissionsDialog({ open, user, pbx, groups, onClose }: EditPermissionsDialogProps) {
  const { t } = useTranslation()
  // Contains only the changes made here. All other checkboxes show the latest data of the groups.
  const [choices, setChoices] = useState<GroupMembershipChanges>(new Map())
  const choose = useCallback(
    (groupId: number, isMember: boolean) => setChoices(known => new Map(known).set(groupId, isMember)),
    [],
  )
  const saving = useMutation({
    mutationFn: (changed: UserGroup[]) => saveGroupMemberships(changed, user.id, choices),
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
    const changed = findChangedGroups(groups, user.id, choices)
    if (changed.length > 0) return saving.mutate(changed)
    onClose()
    showInfoToast({ message: t('users.toast.noPhonePermissionChanges.title') })
  }
  const userName = getUserFullName(user) || user.username || t('users.toast.defaultUserName')
  return (
    <Modal
      open={open}
      onClose={onClose}
      closeDisabled={saving.isPending}
      onExitComplete={() => setChoices(new Map())}
      maxWidth="760px"
      title={t('users.editPhonePermissions.title', { userName })}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} disabled={saving.isPending} onClick={onClose}>
            {t('users.editPhonePermissions.close')}
          </VantriButton>
          <VantriButton isLoading={saving.isPending} onClick={save}>
            {t('users.editPhonePermissions.submit')}
          </VantriButton>
        </>
      }
    >
      <p className={styles.pbx}>{t('users.editPhonePermissions.pbxLabel', { pbxName: pbx.name })}</p>
      <GroupChoices
        groups={groups}
        userId={user.id}
        choices={choices}
        isDisabled={saving.isPending}
        onChoose={choose}
      />
    </Modal>
  )
}

interface GroupChoicesProps {
  groups: readonly UserGroup[]
  userId: number
  choices: GroupMembershipChanges
  isDisabled: boolean
  onChoose: (groupId: number, isMember: boolean) => void
}

function GroupChoices({ groups, userId, choices, isDisabled, onChoose }: GroupChoicesProps) {
  const { t } = useTranslation()
  if (groups.length === 0) return <p>{t('users.editPhonePermissions.noGroups')}</p>
  const selected = groups.filter(group => isGroupSelected(group, userId, choices)).length
  return (
    <fieldset className={styles.groups} disabled={isDisabled}>
      <legend>{t('users.editPhonePermissions.groups')}</legend>
      <ul>
        {groups.map(group => (
          <GroupChoice
            key={group.id}
            group={group}
            isMember={isGroupSelected(group, userId, choices)}
            onChoose={onChoose}
          />
        ))}
      </ul>
      <p role="status" className={styles.count}>
        {t('users.editPhonePermissions.selectedCount', { selected, total: groups.length })}
      </p>
    </fieldset>
  )
}

interface GroupChoiceProps extends Pick<GroupChoicesProps, 'onChoose'> {
  group: UserGroup
  isMember: boolean
}

/** Memoized, because a PBX can have a thousand groups and a click changes only one. */
const GroupChoice = memo(function GroupChoice({ group, isMember, onChoose }: GroupChoiceProps) {
  const { t } = useTranslation()
  const isLocked = isEveryoneGroup(group)
  return (
    <li>
      <Checkbox
        checked={isMember}
        disabled={isLocked}
        onCheckedChange={isChecked => onChoose(group.id, isChecked)}
      >
        {group.name} {isLocked && t('users.editPhonePermissions.required')}
      </Checkbox>
    </li>
  )
})
