/*
 * Shows how many members a group has, or a zero with a warning icon if it has none.
 */
import { useQuery } from '@tanstack/react-query'
import { TriangleAlert } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import type { MessageGroupMember } from '@/core/service/messaging'
import { Tooltip } from '@/ui/button/tooltip'
import { messageGroupMembersQuery } from '../group-queries'
import styles from './groups-list.module.css'

/** Fetches the number of members for each visible row, because the list of groups doesn't contain it. */
export function MessageGroupMemberCountCell({ pbxId, groupId }: { pbxId: number; groupId: number }) {
  const { t } = useTranslation()
  // Selects from the same cache entry as the details page, so a membership change made there also
  // updates this count.
  const { data: count } = useQuery({ ...messageGroupMembersQuery(pbxId, groupId), select: countEntries })
  // The count is undefined until the members have loaded, which shows as dots. Only an actual 0
  // goes on to the warning.
  if (count !== 0) return count ?? '...'
  const warning = t('messaging.list.noMembersWarning')
  return (
    <span className={styles.noMembers}>
      0
      <Tooltip content={warning} isDescription={false}>
        <span role="img" aria-label={warning}>
          <TriangleAlert size={16} aria-hidden />
        </span>
      </Tooltip>
    </span>
  )
}

const countEntries = (members: MessageGroupMember[]) => members.length
