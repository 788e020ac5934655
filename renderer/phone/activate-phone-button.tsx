import { getDefaultStore } from 'jotai'
import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { refetchOwnLines } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { getCurrentPbxId, userSessionDataAtom } from '@/core/session/user-session-record'
import { VantriButton } from '@/ui/button/vantri-button'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { MenuButton } from '@/ui/menu/menu-button'
import type { MenuPlacement } from '@/ui/menu/popup'
import { activatePhone } from './line/change-line'
import { getLineSelectMenuItems, LineSelectMenuHeader } from './line/line-select-menu'

interface ActivatePhoneButtonProps {
  label: string
  /** The start of the translation keys of the dialog that is shown to users without a line. */
  noLineTexts: 'onboardingView.confirmModal' | 'phoneSettingItems.confirmationModal'
  placement?: MenuPlacement
}

/** Turns the web phone on. Users with several lines select one from a menu. */
export function ActivatePhoneButton({ label, noLineTexts, placement }: ActivatePhoneButtonProps) {
  const { t } = useTranslation()
  const pbxName = useUserSession(session => session.pbx?.name)
  const lines = useUserSession(session => session.pbxExtensions)
  const showNoLineDialog = () =>
    openConfirmationDialog({
      getTexts: t => ({
        title: t(`${noLineTexts}.title`),
        message: (
          <>
            <p>{t(`${noLineTexts}.message1`, { replace: { pbxName } })}</p>
            <p>{t(`${noLineTexts}.message2`)}</p>
          </>
        ),
        confirmText: t(`${noLineTexts}.confirmText`),
      }),
    })
  const [isFetching, setIsFetching] = useState(false)
  // An administrator may have assigned a line to the user since the page was loaded.
  const refetchLines = async () => {
    const pbxId = getCurrentPbxId()
    if (pbxId === undefined) return
    setIsFetching(true)
    await refetchOwnLines(getApiFamilies(), pbxId)
    setIsFetching(false)
    if (getCurrentPbxId() !== pbxId) return
    const [newLine, ...more] = getDefaultStore().get(userSessionDataAtom).pbxExtensions ?? []
    if (!newLine) showNoLineDialog()
    else if (more.length === 0) activatePhone(newLine)
  }
  const [first, ...others] = lines ?? []
  if (!first || others.length === 0) {
    return (
      <VantriButton
        isLoading={isFetching}
        onClick={() => (first ? activatePhone(first) : lines && void refetchLines())}
      >
        {label}
      </VantriButton>
    )
  }
  return (
    <MenuButton
      label={label}
      rightIcon={ChevronDown}
      header={<LineSelectMenuHeader title={t('phoneSettingItems.selectExtension')} />}
      items={getLineSelectMenuItems([first, ...others])}
      menuOptions={{ width: 'min(23.9375rem, 100vw - 2rem)', ...(placement && { placement }) }}
      onSelect={line => {
        telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.ExtSelected)
        activatePhone(line)
      }}
    />
  )
}
