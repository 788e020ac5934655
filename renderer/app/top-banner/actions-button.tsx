import { MessageSquare, Phone, Plus, Printer } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { useShowTexting } from '@/ui/branding/use-partner-branding'
import { setModalState } from '@/ui/dialog/modal-state'
import type { IconComponent } from '@/ui/icons/icon-component'
import { IconMenuButton } from '@/ui/menu/icon-menu-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MenuPlacement } from '@/ui/menu/popup'

/** Starts a text, call or fax from any page. */
export function ActionsButton() {
  const { t } = useTranslation()
  const hasTexting = useShowTexting()
  return (
    <IconMenuButton
      icon={Plus}
      tooltipText={t('actionsButton.tooltipNewAction')}
      menuOptions={{ minWidth: '12rem', placement: MenuPlacement.BottomRight }}
      items={[
        {
          value: 'thread',
          hide: !hasTexting,
          content: renderItem(MessageSquare, t('actionsButton.newThread')),
          onSelect: () => {
            setModalState('messagingModal', { open: true })
            telemetry.track(AnalyticsNamespace.MESSAGING, 'new_thread_modal_opened')
          },
        },
        {
          value: 'call',
          content: renderItem(Phone, t('actionsButton.newCall')),
          onSelect: () => {
            setModalState('callModal', { open: true })
            telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.NewCallModalOpened)
          },
        },
        {
          value: 'fax',
          content: renderItem(Printer, t('actionsButton.newFax')),
          onSelect: () => {
            setModalState('faxModal', { open: true })
            telemetry.track(AnalyticsNamespace.FAXING, 'new_fax_modal_opened')
          },
        },
      ]}
    />
  )
}

function renderItem(Icon: IconComponent, text: string) {
  return <MenuListItem leftContent={<Icon width={16} height={16} aria-hidden />} primaryText={text} />
}
