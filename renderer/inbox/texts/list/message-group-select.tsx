import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import type { UserMessageGroup } from '@/core/service/messaging'
import { UnreadCountPill } from '@/ui/badge/unread-count-pill'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { Dropdown } from '@/ui/select/dropdown'
import { countUnreadThreads, ownMessageGroupsQuery } from '../message-groups'

const ALL_GROUPS = 0

interface MessageGroupSelectProps {
  pbxId: number
  /** 0 for all groups. */
  groupId: number
  onChange: (groupId: number) => void
}

/** Selects the group whose threads are listed, and shows the number of unread threads in the other groups. */
export function MessageGroupSelect({ pbxId, groupId, onChange }: MessageGroupSelectProps) {
  const { t } = useTranslation()
  const { data: groups = [] } = useQuery(ownMessageGroupsQuery(pbxId))
  const unreadInOtherGroups =
    groupId === ALL_GROUPS ? 0 : countUnreadThreads(groups.filter(group => group.id !== groupId))
  return (
    <>
      <Dropdown
        aria-label={t('a11y.filterGroup.messageGroup')}
        items={[
          { value: ALL_GROUPS, content: t('messageThreads.allGroups') },
          ...groups.map(group => ({
            value: group.id,
            selectedLabel: group.name,
            searchLabel: group.name,
            content: <GroupItem group={group} />,
          })),
        ]}
        selectedValue={groupId}
        onSelect={onChange}
      />
      {unreadInOtherGroups > 0 && (
        <VantriButton variant={ButtonVariant.Default_200} size="sm" onClick={() => onChange(ALL_GROUPS)}>
          {t('messageThreads.new', { count: unreadInOtherGroups })}
        </VantriButton>
      )}
    </>
  )
}

function GroupItem({ group }: { group: UserMessageGroup }) {
  return (
    <MenuListItem
      primaryText={group.name}
      secondaryText={group.phone_numbers.find(number => number.is_primary_sms)?.number_for_display}
      rightContent={<UnreadCountPill count={group.unread_indicator_count} />}
    />
  )
}
