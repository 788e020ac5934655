import { useQuery } from '@tanstack/react-query'
import { Trans, useTranslation } from 'react-i18next'
import { isNotFoundError } from '@/core/cache/failures'
import type { PbxMembership, UserAccount } from '@/core/service/users'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { useLastNonEmpty } from '@/ui/dialog/use-last-non-empty'
import { AlertBanner } from '@/ui/text/alert-banner'
import { getUserFullName } from '../user-name'
import { userAccountQuery } from '../users-queries'
import { formatAssignedAssets } from './assigned-assets'
import { useRemovePbxUser } from './use-remove-user'

interface RemovePbxMembershipDialogProps {
  user: UserAccount
  membership: PbxMembership | undefined
  onClose: () => void
}

/** Removes a user from a PBX, unless the user still has extensions or devices there. */
export function RemovePbxMembershipDialog({ user, membership, onClose }: RemovePbxMembershipDialogProps) {
  const { t } = useTranslation()
  const shownMembership = useLastNonEmpty(membership)
  const removal = useRemovePbxUser({
    success: t('users.toast.associationRemoved.title'),
    onRemoved: onClose,
  })
  // A device may have been assigned to the user since the details were loaded.
  const account = useQuery({ ...userAccountQuery(user.id), enabled: membership !== undefined, staleTime: 0 })
  // Removing a user whose devices are unknown could leave these without an owner.
  const hasLoadError = account.isError && !account.isFetching && !isNotFoundError(account.error)
  const currentMembership = user.pbx_users?.find(({ id }) => id === shownMembership?.id) ?? shownMembership
  const assets = currentMembership && formatAssignedAssets(currentMembership)
  const name = getUserFullName(user)
  const dialog = { open: membership !== undefined, onClose, isLoading: removal.isPending }
  const components = { bold: <strong /> }
  if (assets) {
    const userName = name || t('users.removeDialog.thisUserCapitalized')
    return (
      <ConfirmDialog
        {...dialog}
        title={t('users.removeDialog.cannotTitle')}
        message={
          <Trans
            i18nKey="users.removeDialog.cannotBody"
            values={{ userName, assets }}
            {...{ t, components }}
          />
        }
        confirmLabel={t('users.removeDialog.ok')}
        onConfirm={onClose}
      />
    )
  }
  const userName = name || t('users.removeDialog.thisUser')
  return (
    <ConfirmDialog
      {...dialog}
      isDestructive
      title={t('users.removeDialog.confirmTitle')}
      message={
        <Trans i18nKey="users.removeDialog.confirmBody" values={{ userName }} {...{ t, components }} />
      }
      confirmLabel={t('users.removeDialog.remove')}
      cancelLabel={t('users.removeDialog.cancel')}
      confirmDisabled={account.isFetching || hasLoadError}
      onConfirm={() => membership && removal.mutate({ pbxId: membership.pbx_id, userId: user.id, name })}
    >
      {hasLoadError && <AlertBanner role="alert">{t('common.genericError')}</AlertBanner>}
    </ConfirmDialog>
  )
}
