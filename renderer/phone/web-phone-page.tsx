import { useCanUseWebPhone } from '@/core/settings/app-settings'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { OnboardingView } from './onboarding/onboarding-view'
import styles from './web-phone-page.module.css'

/** The phone as a page of its own. */
export function WebPhonePage() {
  return (
    <div className={styles.page}>
      {!useCanUseWebPhone() && (
        <OnboardingView onActivateButtonClick={() => changeAppSettings('webPhone', { isEnabled: true })} />
      )}
    </div>
  )
}
