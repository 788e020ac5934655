import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { VoicemailAnalyticsEvent } from '@/core/analytics/voicemail-events'
import { UnreadCountPill } from '@/ui/badge/unread-count-pill'
import { FilterMenu } from '@/ui/menu/filter-menu'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { Dropdown } from '@/ui/select/dropdown'
import type { VoicemailBox } from '../voicemail-boxes'

const ALL_BOXES = 0
const MAX_SHOWN_COUNT = 999

interface BoxFilterProps {
  boxes: ReadonlyMap<number, VoicemailBox>
  selectedId: number | undefined
  onSelect: (id: number | undefined) => void
}

export function VoicemailBoxFilter({ boxes, selectedId = ALL_BOXES, onSelect }: BoxFilterProps) {
  const { t } = useTranslation()
  return (
    <Dropdown
      aria-label={t('a11y.filterGroup.voicemailBox')}
      items={[
        { value: ALL_BOXES, content: t('voicemail.filter.allInboxes') },
        ...[...boxes.values()].map(({ id, name, unreadCount }) => ({
          value: id,
          searchLabel: name,
          selectedLabel: name,
          content: (
            <MenuListItem
              primaryText={name}
              rightContent={
                unreadCount > 0 && <UnreadCountPill count={unreadCount} maxCount={MAX_SHOWN_COUNT} />
              }
            />
          ),
        })),
      ]}
      selectedValue={selectedId}
      onSelect={id => {
        telemetry.track(AnalyticsNamespace.VOICEMAIL, VoicemailAnalyticsEvent.ExtensionFilterChanged)
        onSelect(id || undefined)
      }}
    />
  )
}

interface ReadFilterProps {
  isUnread: boolean
  onChange: (isUnread: boolean) => void
}

export function UnreadVoicemailFilter({ isUnread, onChange }: ReadFilterProps) {
  const { t } = useTranslation()
  return (
    <FilterMenu
      ariaLabel={t('a11y.filterGroup.voicemail')}
      selectedFilter={isUnread ? 'unread' : 'all'}
      options={[
        { value: 'all', label: t('voicemail.filter.all') },
        { value: 'unread', label: t('voicemail.filter.unread') },
      ]}
      onChange={filter => {
        telemetry.track(AnalyticsNamespace.VOICEMAIL, VoicemailAnalyticsEvent.UnreadFilterChanged, {
          unread_filter: filter,
        })
        onChange(filter === 'unread')
      }}
    />
  )
}
