import { useQuery } from '@tanstack/react-query'
import { Pencil } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { isForbiddenOrNotFoundError } from '@/core/cache/failures'
import { userGroupsQuery } from '@/core/records/user-groups'
import type { UserAccount } from '@/core/service/users'
import { formatCount } from '@/core/texts/counts'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { DetailSection } from '@/ui/card/detail-section'
import { RowsWithShowMore } from '@/ui/list/rows-with-show-more'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { QueryContent } from '@/ui/placeholder/query-content'
import { AlertBanner } from '@/ui/text/alert-banner'
import { userPbxesQuery } from '../users-queries'
import { EditCallPermissionsDialog } from './edit-call-permissions-dialog'

const PAGE_SIZE = 10

/** Lists the groups that decide where a user may call, for each of the user's PBXs. */
export function UserCallPermissionsSection({ user }: { user: UserAccount }) {
  const { t } = useTranslation()
  const pbxes = useQuery(userPbxesQuery(user.id))
  return (
    <DetailSection title={t('users.phonePermissions.heading')}>
      <QueryContent query={pbxes} loading={<Loading />}>
        {data =>
          data.length > 0 ? (
            // Each PBX needs its own request, and support staff belong to thousands of PBXs.
            <RowsWithShowMore total={data.length} pageSize={PAGE_SIZE}>
              {(count, showMore) => (
                <>
                  {data.slice(0, count).map(pbx => (
                    <PermissionsOnPbx key={pbx.id} user={user} pbx={pbx} />
                  ))}
                  {showMore}
                </>
              )}
            </RowsWithShowMore>
          ) : (
            <p>{t('users.phonePermissions.empty')}</p>
          )
        }
      </QueryContent>
    </DetailSection>
  )
}

interface PermissionsOnPbxProps {
  user: UserAccount
  pbx: { id: number; name: string }
}

function PermissionsOnPbx({ user, pbx }: PermissionsOnPbxProps) {
  const { t } = useTranslation()
  const groupsQuery = useQuery(userGroupsQuery(pbx.id))
  const [isEditing, setIsEditing] = useState(false)
  // The user may belong to a PBX that the administrator doesn't manage.
  if (isForbiddenOrNotFoundError(groupsQuery.error)) return null
  return (
    <DetailSection
      title={pbx.name}
      areActionsAlwaysVisible
      actions={
        groupsQuery.data && (
          <IconButton
            actionIcon={Pencil}
            variant={IconButtonVariant.Default_100}
            size="sm"
            tooltipText={t('users.phonePermissions.editAria', { pbxName: pbx.name })}
            onClick={() => setIsEditing(true)}
          />
        )
      }
    >
      <QueryContent query={groupsQuery} loading={<Loading />}>
        {({ groups, total }) => {
          const userGroups = groups
            .filter(({ users }) => users.includes(user.id))
            .sort((one, other) => one.name.localeCompare(other.name, undefined, { numeric: true }))
          return (
            <>
              {total > groups.length && (
                <AlertBanner>
                  {t('userGroups.list.truncatedWarning', {
                    shown: formatCount(groups.length),
                    total: formatCount(total),
                  })}
                </AlertBanner>
              )}
              {userGroups.length > 0 ? (
                <ul>
                  {userGroups.map(({ id, name }) => (
                    <li key={id}>{name}</li>
                  ))}
                </ul>
              ) : (
                <p>{t('users.phonePermissions.noGroupsAssigned')}</p>
              )}
              <EditCallPermissionsDialog
                open={isEditing}
                user={user}
                pbx={pbx}
                groups={groups}
                onClose={() => setIsEditing(false)}
              />
            </>
          )
        }}
      </QueryContent>
    </DetailSection>
  )
}

function Loading() {
  const { t } = useTranslation()
  return <LoadingState layout="alert" size="sm" title={t('users.phonePermissions.loading')} />
}
