import { MessageSquareText, Phone } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { CountBadge, CountBadgeVariant } from '@/ui/badge/count-badge'
import { TabList } from '@/ui/tabs/tab-list'
import styles from './popup-tabs.module.css'
import type { PopupTabId } from './shown-tab'

const TABS: PopupTabId[] = ['calls', 'texts']
const TAB_APPEARANCES = {
  calls: { name: 'popup.tabs.inboundCalls', Icon: Phone },
  texts: { name: 'popup.tabs.messages', Icon: MessageSquareText },
} as const

interface PopupTabsProps {
  id: string
  selectedTab: PopupTabId
  onSelect: (tab: PopupTabId) => void
  counts: Record<PopupTabId, number>
}

/** The tabs of the popup, with the number of waiting entries. */
export function PopupTabs({ id, selectedTab, onSelect, counts }: PopupTabsProps) {
  const { t } = useTranslation()
  const renderTab = (tab: PopupTabId) => {
    const { name, Icon } = TAB_APPEARANCES[tab]
    return (
      <>
        {counts[tab] > 0 ? (
          <CountBadge size="sm" variant={CountBadgeVariant.Popup} count={counts[tab]} />
        ) : (
          <Icon size={16} aria-hidden />
        )}{' '}
        {t(name)}
      </>
    )
  }
  return (
    <TabList
      id={id}
      tabs={TABS}
      selectedTab={selectedTab}
      onSelect={onSelect}
      renderTab={renderTab}
      className={styles.tabs}
    />
  )
}
