import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/loaded'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { PhonePermissions } from '../permissions/phone-permissions'
import { userQuery } from '../users-queries'
import { AccountSection } from './account-section'
import { MembershipsSection } from './memberships-section'

interface UserDetailsProps {
  /** The current PBX. */
  pbxId: number
  userId: number
}

export function UserDetails({ pbxId, userId }: UserDetailsProps) {
  const { t } = useTranslation()
  const user = useQuery(userQuery(userId))
  return (
    <QueryContent
      query={user}
      loading={<LoadingState title={t('users.detail.loadingUser')} />}
      gone={<EmptyState title={t('users.toast.alreadyRemoved.description')} />}
    >
      {account => (
        <>
          <AccountSection user={account} />
          <MembershipsSection pbxId={pbxId} user={account} />
          <PhonePermissions user={account} />
        </>
      )}
    </QueryContent>
  )
}
