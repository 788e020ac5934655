import { useMutation } from '@tanstack/react-query'
import { useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showInfoToast, showSuccessToast } from '@/core/announcements/toasts'
import { isNotFoundError } from '@/core/cache/failures'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import { getApiFamilies } from '@/core/session/use-api'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { findFocusAfterRowRemoval } from '@/ui/list/neighbor-focus'
import { getSessionExpiredToast } from '../../session-expired-toast'

export interface UserGroupToDelete {
  id: number
  name: string
  /** The delete button in the group's row, which disappears after the deletion. */
  button: HTMLElement
}

interface DeleteUserGroupDialogProps {
  pbxId: number
  group: UserGroupToDelete | undefined
  onClose: () => void
}

export function DeleteUserGroupDialog({ pbxId, group, onClose }: DeleteUserGroupDialogProps) {
  const { t } = useTranslation()
  const shownGroup = useLastNonEmpty(group)
  const focusTarget = useRef<HTMLElement>(undefined)
  const name = shownGroup?.name ?? ''

  const close = (button: HTMLElement) => {
    focusTarget.current = findFocusAfterRowRemoval(button)
    onClose()
  }
  const deletion = useMutation({
    mutationFn: async ({ id }: UserGroupToDelete) =>
      unwrapResponse(await getApiFamilies().userGroups.deleteUserGroup(pbxId, id)),
    onSuccess: (_response, { button }) => {
      close(button)
      showSuccessToast({
        message: t('userGroups.list.deleteDialog.successTitle'),
        description: t('userGroups.list.deleteDialog.successDescription', { name }),
      })
    },
    onError: (failure, { button }) => {
      if (!isNotFoundError(failure)) {
        return showApiErrorToast(failure, {
          title: t('userGroups.common.error'),
          byStatus: { 403: getSessionExpiredToast() },
          defaultDescription: t('userGroups.list.deleteDialog.failedDescription'),
        })
      }
      close(button)
      showInfoToast({
        message: t('userGroups.list.deleteDialog.alreadyDeletedTitle'),
        description: t('userGroups.list.deleteDialog.alreadyDeletedDescription'),
      })
    },
    onSettled: () => void invalidateRecords('userGroup'),
  })
  return (
    <ConfirmDialog
      open={group !== undefined}
      isDestructive
      title={t('userGroups.list.deleteDialog.title')}
      message={t('userGroups.list.deleteDialog.description', { name })}
      confirmLabel={t('userGroups.common.delete')}
      cancelLabel={t('userGroups.common.cancel')}
      isLoading={deletion.isPending}
      finalFocusEl={() => focusTarget.current ?? null}
      onConfirm={() => group && deletion.mutate(group)}
      onClose={onClose}
    />
  )
}
