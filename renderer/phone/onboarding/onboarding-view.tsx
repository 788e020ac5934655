import { useTranslation } from 'react-i18next'
import { MenuPlacement } from '@/ui/menu/popup'
import { ActivatePhoneButton } from '../activate-phone-button'
import { CallScreenIllustration } from './call-screen-illustration'
import styles from './onboarding-view.module.css'

/** Shown instead of the phone until the user has turned it on and has a line. */
export function OnboardingView() {
  const { t } = useTranslation()
  return (
    <div className={styles.view}>
      <CallScreenIllustration className={styles.illustration} />
      <h2 className={styles.title}>{t('onboardingView.welcomeText')}</h2>
      <p>{t('onboardingView.bodyText')}</p>
      <ActivatePhoneButton
        label={t('onboardingView.buttonLabel')}
        noLineTexts="onboardingView.confirmModal"
        placement={MenuPlacement.BottomCenter}
      />
    </div>
  )
}
