/*
 * Shows the account data of one user as rows, with two actions in the header. The password button
 * starts a mutation that requests a link and copies it, and shows as loading meanwhile. The pencil
 * sets local state, which opens the edit dialog. That dialog gets the user's id and queries the
 * account itself, so the rows here change when the parent passes a new `user`.
 */
import { KeyRound, Pencil } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { UserAccount } from '@/core/service/users'
import { formatDateTime } from '@/core/texts/moments'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DetailRow, DetailRows } from '@/ui/card/detail-rows'
import { DetailSection } from '@/ui/card/detail-section'
import { EditUserDialog } from '../forms/edit-user-dialog'
import { getUserFullName } from '../user-name'
import { useCopyPasswordResetLink } from './use-reset-link'

export function UserAccountSection({ user }: { user: UserAccount }) {
  const { t } = useTranslation()
  // Rendering sends no request; that happens when the button calls `mutate`. The hook reports
  // success and failure in its own toasts, so no result is handled here.
  const resetLink = useCopyPasswordResetLink(user.id)
  // The dialog stays mounted while this is false. Its queries are enabled by `open`, so it doesn't
  // fetch any roles until the pencil is clicked.
  const [isEditing, setIsEditing] = useState(false)
  return (
    <DetailSection
      title={t('users.generalInfo.heading')}
      areActionsAlwaysVisible
      actions={
        <>
          <VantriButton
            size="sm"
            variant={ButtonVariant.Default_100}
            leftIcon={KeyRound}
            aria-label={t('users.generalInfo.resetPasswordAria')}
            isLoading={resetLink.isPending}
            onClick={() => resetLink.mutate()}
          >
            {t('users.generalInfo.resetPassword')}
          </VantriButton>
          <IconButton
            actionIcon={Pencil}
            variant={IconButtonVariant.Default_100}
            size="sm"
            tooltipText={t('users.generalInfo.editUserInformation')}
            onClick={() => setIsEditing(true)}
          />
        </>
      }
    >
      <DetailRows>
        <DetailRow label={t('users.generalInfo.username')}>{user.username}</DetailRow>
        <DetailRow label={t('users.generalInfo.name')}>{getUserFullName(user)}</DetailRow>
        <DetailRow label={t('users.generalInfo.role')}>{user.role}</DetailRow>
        <DetailRow label={t('users.generalInfo.email')}>{user.email}</DetailRow>
        <DetailRow label={t('users.generalInfo.lastLoggedIn')}>{formatDateTime(user.last_login)}</DetailRow>
        <DetailRow label={t('users.generalInfo.created')}>{formatDateTime(user.created_at)}</DetailRow>
        <DetailRow label={t('users.generalInfo.updated')}>{formatDateTime(user.updated_at)}</DetailRow>
      </DetailRows>
      <EditUserDialog userId={user.id} open={isEditing} onClose={() => setIsEditing(false)} />
    </DetailSection>
  )
}
