/*
 * Offers the queues in a dropdown and reports the id of the chosen one. Each item has a search
 * label made of name and number, while only the name is its selected label.
 */
import { useTranslation } from 'react-i18next'
import type { Extension } from '@/core/service/extensions'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MenuPlacement } from '@/ui/menu/popup'
import { Dropdown } from '@/ui/select/dropdown'
import styles from './queue-selector.module.css'

interface QueueSelectorProps {
  /** Undefined while they load. */
  queues: readonly Extension[] | undefined
  selectedId: number | undefined
  onSelect: (queueId: number) => void
}

/**
 * While `queues` is undefined, `inert` blocks focus and clicks on the empty dropdown. An empty
 * array counts as loaded, so the dropdown can then be used but has no items.
 */
export function QueueSelector({ queues, selectedId, onSelect }: QueueSelectorProps) {
  const { t } = useTranslation()
  return (
    <div className={styles.selector} inert={!queues}>
      <Dropdown
        aria-label={t('queueDashboard.queueSelector.ariaLabel')}
        placeholder={t('queueDashboard.queueSelector.placeholder')}
        items={(queues ?? []).map(({ id, name, number }) => ({
          value: id,
          searchLabel: `${name} ${number}`,
          selectedLabel: name,
          content: <MenuListItem primaryText={name} rightContent={<small>{number}</small>} />,
        }))}
        selectedValue={selectedId}
        onSelect={onSelect}
        menuOptions={{ placement: MenuPlacement.BottomRight, maxHeight: '18.75rem' }}
      />
    </div>
  )
}
