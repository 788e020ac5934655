import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { createRecordOnce } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import { fetchAndUpdateUserGroup } from '@/core/records/user-groups'
import type { GroupPermissions, UserGroup } from '@/core/service/user-groups'
import { getApiFamilies } from '@/core/session/use-api'
import { applySelectionChanges, type SelectionChanges } from '@/ui/fields/selection-changes'
import { getSessionExpiredToast } from '../../session-expired-toast'

/** The `limit` parameter that fetches all groups in one request. No PBX has more. */
const MAX_GROUPS = 1000

export interface UserGroupFieldValues extends GroupPermissions {
  name: string
  memberChanges: SelectionChanges
}

interface SaveRequest {
  values: UserGroupFieldValues
  changes: Partial<UserGroupFieldValues>
}

export function useSaveUserGroup(pbxId: number, group: UserGroup | undefined) {
  const { t } = useTranslation()
  const { mutateAsync } = useMutation({
    mutationFn: ({ values, changes }: SaveRequest) =>
      group ? updateGroup(pbxId, group.id, changes) : createGroup(pbxId, values),
    onSuccess: () =>
      showSuccessToast({ message: t(`userGroups.toast.${group ? 'updatedTitle' : 'createdTitle'}`) }),
    onError: failure =>
      showApiErrorToast(failure, {
        title: t(`userGroups.toast.${group ? 'updateFailedTitle' : 'createFailedTitle'}`),
        byStatus: {
          403: getSessionExpiredToast(),
          404: t('userGroups.list.deleteDialog.alreadyDeletedDescription'),
          410: t('userGroups.list.deleteDialog.alreadyDeletedDescription'),
        },
      }),
    onSettled: () => void invalidateRecords('userGroup'),
  })
  return mutateAsync
}

async function createGroup(
  pbxId: number,
  { memberChanges, ...fields }: UserGroupFieldValues,
): Promise<UserGroup> {
  const body = { ...fields, name: fields.name.trim(), users: applySelectionChanges([], memberChanges) }
  const { userGroups } = getApiFamilies()
  return createRecordOnce({
    key: ['userGroup', pbxId, body],
    create: async () => unwrapResponse(await userGroups.createUserGroup(pbxId, body)),
    findEqual: async () => {
      const { results } = unwrapResponse(await userGroups.getUserGroups(pbxId, { limit: MAX_GROUPS }))
      return results.filter(group => group.name === body.name)
    },
  })
}

/** Combines the changes with the group's current name and members, which every request must contain. */
function updateGroup(
  pbxId: number,
  groupId: number,
  { memberChanges = new Map(), ...changes }: Partial<UserGroupFieldValues>,
): Promise<UserGroup> {
  return fetchAndUpdateUserGroup(pbxId, groupId, ({ name, users }) => ({
    ...changes,
    name: (changes.name ?? name).trim(),
    users: applySelectionChanges(users, memberChanges),
  }))
}
