import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate, useParams } from 'react-router'
import { useUserSession } from '@/core/session/use-user-session'
import { RecordListWithDetails } from '@/ui/list/record-list-with-details'
import { UserDetails } from './details/user-details'
import { UsersList } from './list/users-list'

/** Lists the users of the PBX, with the details of the selected one. */
export function UsersPage() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { search } = useLocation()
  const { userId } = useParams()
  const pbxId = useUserSession(session => session.pbxId)
  const selectedId = userId && /^\d+$/.test(userId) ? Number(userId) : undefined
  if (pbxId === undefined) return null
  return (
    <RecordListWithDetails
      list={<UsersList pbxId={pbxId} selectedId={selectedId} />}
      details={selectedId !== undefined && <UserDetails key={selectedId} pbxId={pbxId} userId={selectedId} />}
      selectedId={selectedId}
      detailsLabel={t('users.generalInfo.heading')}
      closeLabel={t('users.detail.close')}
      onClose={() => navigate({ pathname: '/admin/users', search })}
    />
  )
}
