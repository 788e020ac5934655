/*
 * Shows the settings of one user on one PBX, as a card titled with the name of the PBX. Editing is
 * handled within the card: the pencil sets local state that opens a dialog, which gets two ids and
 * loads its own data. Removal is passed up to the parent instead, so that one dialog there can
 * serve a whole list of cards.
 */
import { Pencil, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import type { PbxMembership, UserAccount } from '@/core/service/users'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { DetailRow, DetailRows } from '@/ui/card/detail-rows'
import { DetailSection } from '@/ui/card/detail-section'
import { EditPbxMembershipDialog } from '../forms/edit-membership-dialog'
import { getUserFullName } from '../user-name'

interface PbxMembershipCardProps {
  user: UserAccount
  membership: PbxMembership
  /** Whether this is the administrator's selected PBX. Only then, the number of extensions links to their list. */
  isCurrentPbx: boolean
  /**
   * Only reports the click on the bin. The section that renders the card then opens its removal
   * dialog for this membership.
   */
  onRemove: () => void
}

export function PbxMembershipCard({ user, membership, isCurrentPbx, onRemove }: PbxMembershipCardProps) {
  const { t } = useTranslation()
  // Each card has its own flag, so opening the dialog of one card leaves the others closed.
  const [isEditing, setIsEditing] = useState(false)
  // A count of 3 becomes a link on the current PBX, filtered by the user's id. A count of 0 is
  // falsy, so it stays plain text even there, and no link leads to an empty list.
  const { pbx_name: pbxName, assigned_extension_count: extensionCount } = membership
  return (
    <DetailSection
      title={pbxName}
      areActionsAlwaysVisible
      actions={
        <>
          <IconButton
            actionIcon={Pencil}
            variant={IconButtonVariant.Default_100}
            size="sm"
            tooltipText={t('users.pbxAssociationCard.editAria', { pbxName })}
            onClick={() => setIsEditing(true)}
          />
          <IconButton
            actionIcon={Trash2}
            variant={IconButtonVariant.Destructive_000}
            size="sm"
            tooltipText={t('users.pbxAssociationCard.removeAria', {
              userName: getUserFullName(user),
              pbxName,
            })}
            onClick={onRemove}
          />
        </>
      }
    >
      <DetailRows>
        <DetailRow label={t('users.pbxAssociationCard.assignedExtensions')}>
          {isCurrentPbx && extensionCount ? (
            <Link to={`/admin/extensions?view=lines&assignedUserFilter=${user.id}`}>{extensionCount}</Link>
          ) : (
            extensionCount
          )}
        </DetailRow>
        <DetailRow label={t('users.pbxAssociationCard.faxEmail')}>{membership.sending_fax_email}</DetailRow>
        <DetailRow label={t('users.pbxAssociationCard.faxNumber')}>{membership.sending_fax_number}</DetailRow>
        <DetailRow label={t('users.pbxAssociationCard.pin')}>{membership.pin}</DetailRow>
        <DetailRow label={t('users.pbxAssociationCard.faxTitle')}>{membership.fax_title}</DetailRow>
      </DetailRows>
      <EditPbxMembershipDialog
        userId={user.id}
        pbxId={membership.pbx_id}
        open={isEditing}
        onClose={() => setIsEditing(false)}
      />
    </DetailSection>
  )
}
