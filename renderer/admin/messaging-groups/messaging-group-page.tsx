/*
 * Shows one message group, chosen by the route's `groupId`, with its form and its members. The
 * page needs a PBX id from the session and an integer in the route before it mounts the inner
 * component. That one runs two queries, one for the group and one for the groups of the PBX, and
 * the second can overrule the first.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { Link, useParams } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { allMessageGroupsQuery } from '@/core/records/message-groups'
import { useUserSession } from '@/core/session/use-user-session'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { MessageGroupForm } from './details/group-form'
import { MessageGroupMembersSection } from './details/members-section'
import { messageGroupQuery } from './group-queries'

/** A shared inbox for texts, with its numbers and members. */
export function MessagingGroupPage() {
  const pbxId = useUserSession(session => session.pbxId)
  // A missing parameter or a text such as `abc` becomes NaN here and ends in the not-found state.
  const groupId = Number(useParams().groupId)
  if (pbxId === undefined) return null
  // The key remounts the content for another group, so that `isFetchedAfterMount` starts at false
  // again and no form state carries over.
  return Number.isInteger(groupId) ? (
    <ExistingGroup key={groupId} pbxId={pbxId} groupId={groupId} />
  ) : (
    <GroupNotFound />
  )
}

function ExistingGroup({ pbxId, groupId }: { pbxId: number; groupId: number }) {
  const { t } = useTranslation()
  const group = useQuery(messageGroupQuery(pbxId, groupId))
  // The link may name a group of another PBX. Groups don't contain their PBX, so the list of this PBX decides.
  const allGroups = useQuery({ ...allMessageGroupsQuery(pbxId), refetchOnMount: 'always' })
  // Only a list fetched successfully since this mount may reject the group. A cached list could
  // lack a group that was just created, and a failed fetch proves nothing.
  const isOfOtherPbx =
    allGroups.isFetchedAfterMount && allGroups.isSuccess && !allGroups.data.some(({ id }) => id === groupId)
  if (isOfOtherPbx) return <GroupNotFound />
  return (
    <QueryContent
      query={group}
      loading={<LoadingState title={t('messaging.detail.loading')} />}
      notFound={<GroupNotFound />}
    >
      {loadedGroup => (
        <>
          <MessageGroupForm pbxId={pbxId} group={loadedGroup} />
          <MessageGroupMembersSection pbxId={pbxId} groupId={groupId} />
        </>
      )}
    </QueryContent>
  )
}

function GroupNotFound() {
  const { t } = useTranslation()
  return (
    <EmptyState
      title={t('messaging.detail.notFound')}
      action={<Link to={AppRoute.MESSAGING_GROUPS}>{t('messaging.detail.backToList')}</Link>}
    />
  )
}
