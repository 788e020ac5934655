import { ChevronDown } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import type { Extension } from '@/core/service/extensions'
import { useUserState } from '@/core/session/use-user-state'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { VantriButton } from '@/ui/button/vantri-button'
import { askToConfirm } from '@/ui/dialog/confirmation'
import { MenuButton } from '@/ui/menu/menu-button'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MenuPlacement } from '@/ui/menu/popup'
import { CallScreenPicture } from './call-screen-picture'
import styles from './onboarding-view.module.css'

interface OnboardingViewProps {
  /** The user has a line now: turns the web phone on. */
  onActivateButtonClick: () => void
}

/** Stands in for the phone until the user has turned it on and has a line for it. */
export function OnboardingView({ onActivateButtonClick }: OnboardingViewProps) {
  const { t } = useTranslation()
  const { pbx, pbxExtensions, setCurrentUserExtension } = useUserState()
  const activate = (extension: Extension) => {
    setCurrentUserExtension(pbx?.id, extension)
    onActivateButtonClick()
  }
  const refuse = () =>
    askToConfirm({
      title: t('onboardingView.confirmModal.title'),
      message: (
        <>
          <p>{t('onboardingView.confirmModal.message1', { replace: { pbxName: pbx?.name } })}</p>
          <p>{t('onboardingView.confirmModal.message2')}</p>
        </>
      ),
      confirmText: t('onboardingView.confirmModal.confirmText'),
    })
  const [first, ...others] = pbxExtensions ?? []
  return (
    <div className={styles.view}>
      <CallScreenPicture className={styles.picture} />
      <h2 className={styles.title}>{t('onboardingView.welcomeText')}</h2>
      <p>{t('onboardingView.bodyText')}</p>
      {first && others.length > 0 ? (
        <MenuButton
          label={t('onboardingView.buttonLabel')}
          rightIcon={ChevronDown}
          items={[first, ...others].map(extension => ({
            value: extension,
            content: (
              <MenuListItem
                primaryText={extension.name}
                rightContent={<ExtensionBadge extension={extension.number} />}
              />
            ),
          }))}
          menuOptions={{ width: 'min(23.9375rem, 100vw - 2rem)', placement: MenuPlacement.BottomCenter }}
          onSelect={extension => {
            telemetry.track(AnalyticsNamespace.WEB_PHONE, WebPhoneAnalyticsEvent.ExtSelected)
            activate(extension)
          }}
        />
      ) : (
        <VantriButton onClick={() => (first ? activate(first) : pbxExtensions && refuse())}>
          {t('onboardingView.buttonLabel')}
        </VantriButton>
      )}
    </div>
  )
}
