/*
 * Two route pages lead to the same form: one for a group yet to be created, one for the group
 * whose id is in the URL. Both take the PBX from the session and render nothing while it is
 * undefined. The second passes the id to an inner component, which queries the group and hands the
 * data to the form.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, Navigate, useParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { userGroupQuery } from '@/core/records/user-groups'
import { useHasRole } from '@/core/session/use-has-role'
import { useUserSession } from '@/core/session/use-user-session'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { UserGroupForm } from './form/user-group-form'

export function NewUserGroupPage() {
  const pbxId = useUserSession(session => session.pbxId)
  const canManage = useHasRole()('super')
  // `replace` swaps the history entry, so that the Back button doesn't return here and redirect
  // again.
  if (!canManage) return <Navigate to={AppRoute.USER_GROUPS} replace />
  return pbxId !== undefined && <UserGroupForm pbxId={pbxId} canManage />
}

/** The page is read-only for users who may not manage groups. */
export function UserGroupPage() {
  const pbxId = useUserSession(session => session.pbxId)
  // "12" gives 12, while "abc" or a missing parameter gives NaN, which fails the integer check
  // below.
  const groupId = Number(useParams().userGroupId)
  // The key remounts the form when the URL changes from group 12 to 13, so that no input carries
  // over.
  return (
    pbxId !== undefined &&
    Number.isInteger(groupId) && <EditUserGroup key={groupId} pbxId={pbxId} groupId={groupId} />
  )
}

function EditUserGroup({ pbxId, groupId }: { pbxId: number; groupId: number }) {
  const { t } = useTranslation()
  const canManage = useHasRole()('super')
  const group = useQuery(userGroupQuery(pbxId, groupId))
  return (
    <QueryContent
      query={group}
      notFound={
        <EmptyState
          title={t('userGroups.list.deleteDialog.alreadyDeletedTitle')}
          description={t('userGroups.list.deleteDialog.alreadyDeletedDescription')}
          action={<Link to={AppRoute.USER_GROUPS}>{t('userGroups.list.title')}</Link>}
        />
      }
    >
      {data => <UserGroupForm pbxId={pbxId} group={data} canManage={canManage} />}
    </QueryContent>
  )
}
