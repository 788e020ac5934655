/*
 * Lists the memberships of a user as cards, filtered by PBX name and cut to a page until more are
 * requested. The list is read from the `user` prop and never copied into state, so an added or
 * removed membership appears when the parent passes a new account. Local state drives the search,
 * the dialog for adding and the dialog for removing, which the cards share.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import type { PbxMembership, UserAccount } from '@/core/service/users'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DetailSection } from '@/ui/card/detail-section'
import { RowsWithShowMore } from '@/ui/list/rows-with-show-more'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { SearchInput } from '@/ui/search/search-input'
import { AddUserToPbxDialog } from '../forms/add-to-pbx-dialog'
import { RemovePbxMembershipDialog } from '../removal/remove-membership-dialog'
import { PbxMembershipCard } from './membership-card'
import styles from './memberships-section.module.css'

/** Limited, because support staff belong to thousands of PBXs. */
const PAGE_SIZE = 10

interface PbxMembershipsSectionProps {
  /**
   * The administrator's selected PBX. It doesn't limit the list, but marks the card whose number
   * of extensions may be a link.
   */
  pbxId: number
  user: UserAccount
}

/** Lists the PBXs that a user belongs to, with the user's settings on each. */
export function PbxMembershipsSection({ pbxId, user }: PbxMembershipsSectionProps) {
  const { t } = useTranslation()
  const [search, setSearch] = useState('')
  const [isAdding, setIsAdding] = useState(false)
  // Holds the membership itself instead of a flag, so it tells the dialog what to remove. Closing
  // the dialog resets it to `undefined`.
  const [membershipToRemove, setMembershipToRemove] = useState<PbxMembership>()
  // Without `pbx_users`, the user counts as having no memberships: the search field is hidden and
  // the text for an empty list appears.
  const memberships = user.pbx_users ?? []
  // Filtering comes before the cut to a page, so a search also finds memberships not yet shown. If
  // 12 of 25 match, `total` is 12 and the first page has 10. The search text is also the key of
  // the rows, so each new search starts again from the first page.
  const matches = memberships.filter(({ pbx_name }) => someTextMatchesSearch(search, pbx_name))
  // The dialog for adding gets the ids of all memberships, not of the matches. Otherwise, a search
  // would make it offer PBXs that the user already belongs to.
  return (
    <DetailSection
      title={t('users.detail.pbxAssociations.heading')}
      areActionsAlwaysVisible
      actions={
        <VantriButton
          size="sm"
          variant={ButtonVariant.Default_100}
          leftIcon={Plus}
          onClick={() => setIsAdding(true)}
        >
          {t('users.detail.pbxAssociations.addToPbx')}
        </VantriButton>
      }
    >
      {memberships.length > 0 && (
        <div className={styles.filter}>
          <SearchInput
            inputLabel={t('users.detail.pbxAssociations.filterAriaLabel')}
            placeholder={t('users.detail.pbxAssociations.filterPlaceholder')}
            value={search}
            onChange={({ label }) => setSearch(label)}
          />
        </div>
      )}
      {matches.length === 0 && (
        <p role="status">
          {t(`users.detail.pbxAssociations.${memberships.length === 0 ? 'empty' : 'noMatches'}`)}
        </p>
      )}
      <RowsWithShowMore key={search} total={matches.length} pageSize={PAGE_SIZE}>
        {(count, showMore) => (
          <>
            {matches.slice(0, count).map(membership => (
              <PbxMembershipCard
                key={membership.id}
                user={user}
                membership={membership}
                isCurrentPbx={membership.pbx_id === pbxId}
                onRemove={() => setMembershipToRemove(membership)}
              />
            ))}
            {showMore}
          </>
        )}
      </RowsWithShowMore>
      <AddUserToPbxDialog
        userId={user.id}
        pbxIds={memberships.map(({ pbx_id }) => pbx_id)}
        open={isAdding}
        onClose={() => setIsAdding(false)}
      />
      <RemovePbxMembershipDialog
        user={user}
        membership={membershipToRemove}
        onClose={() => setMembershipToRemove(undefined)}
      />
    </DetailSection>
  )
}
