/*
 * Queries the account of one user and passes the same object to three sections: account data, PBX
 * memberships and call permissions. They render only with a loaded account, so none of them has to
 * deal with a missing user.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { UserCallPermissionsSection } from '../permissions/call-permissions-section'
import { userAccountQuery } from '../users-queries'
import { UserAccountSection } from './account-section'
import { PbxMembershipsSection } from './memberships-section'

interface UserDetailsProps {
  /** The current PBX. */
  pbxId: number
  userId: number
}

export function UserDetails({ pbxId, userId }: UserDetailsProps) {
  const { t } = useTranslation()
  // The edit dialogs in these sections use the same query with the same id, so an account they
  // store in the cache shows up here too.
  const user = useQuery(userAccountQuery(userId))
  return (
    <QueryContent
      query={user}
      loading={<LoadingState title={t('users.detail.loadingUser')} />}
      notFound={<EmptyState title={t('users.toast.alreadyRemoved.description')} />}
    >
      {account => (
        <>
          <UserAccountSection user={account} />
          <PbxMembershipsSection pbxId={pbxId} user={account} />
          <UserCallPermissionsSection user={account} />
        </>
      )}
    </QueryContent>
  )
}
