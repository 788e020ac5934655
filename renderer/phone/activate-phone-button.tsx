import { ChevronDown } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { useUserSession } from '@/core/session/use-user-state'
import { VantriButton } from '@/ui/button/vantri-button'
import { askToConfirm } from '@/ui/dialog/confirmation'
import { MenuButton } from '@/ui/menu/menu-button'
import type { MenuPlacement } from '@/ui/menu/popup'
import { activatePhone } from './line/change-line'
import { buildLineItems, LineMenuHeader } from './line/line-menu'

interface ActivatePhoneButtonProps {
  label: string
  /** What whoever has no line reads: the group of its texts. */
  noLineTexts: 'onboardingView.confirmModal' | 'phoneSettingItems.confirmationModal'
  placement?: MenuPlacement
}

/** Turns the web phone on: with the only line at once, else with the one that is chosen. */
export function ActivatePhoneButton({ label, noLineTexts, placement }: ActivatePhoneButtonProps) {
  const { t } = useTranslation()
  const pbxName = useUserSession(session => session.pbx?.name)
  const lines = useUserSession(session => session.pbxExtensions)
  const refuse = () =>
    askToConfirm({
      title: t(`${noLineTexts}.title`),
      message: (
        <>
          <p>{t(`${noLineTexts}.message1`, { replace: { pbxName } })}</p>
          <p>{t(`${noLineTexts}.message2`)}</p>
        </>
      ),
      confirmText: t(`${noLineTexts}.confirmText`),
    })
  const [first, ...others] = lines ?? []
  if (!first || others.length === 0) {
    return (
      <VantriButton onClick={() => (first ? activatePhone(first) : lines && refuse())}>{label}</VantriButton>
    )
  }
  return (
    <MenuButton
      label={label}
      rightIcon={ChevronDown}
      header={<LineMenuHeader title={t('phoneSettingItems.selectExtension')} />}
      items={buildLineItems([first, ...others])}
      menuOptions={{ width: 'min(23.9375rem, 100vw - 2rem)', ...(placement && { placement }) }}
      onSelect={line => {
        telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.ExtSelected)
        activatePhone(line)
      }}
    />
  )
}
