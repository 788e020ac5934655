/*
 * Lists the ways to get help: links for calling support, writing an email and sending feedback,
 * and, in the desktop app only, a button that opens the changelog modal. The phone link contains
 * the bare digits, while its text shows the formatted number. Feedback targets a new tab, so that
 * the page does not navigate away from the app.
 */
import { useTranslation } from 'react-i18next'
import { deployment, SUPPORT_PHONE_NUMBER } from '@/core/platform/deployment'
import { isDesktopApp } from '@/core/platform/platform'
import { ApiRoutes } from '@/core/session/api-routes'
import { TextButton } from '@/ui/button/text-button'
import { setModalState } from '@/ui/dialog/modal-state'
import { ProfileBlockLayout } from './profile-block-layout'
import styles from './profile-settings.module.css'

export function HelpBlock() {
  const { t } = useTranslation()
  return (
    <ProfileBlockLayout id="help" title={t('profileSettings.needHelp')}>
      <a className={styles.link} href={`tel:${SUPPORT_PHONE_NUMBER.digits}`}>
        {t('profileSettings.callSupport')} {SUPPORT_PHONE_NUMBER.formatted}
      </a>
      <a className={styles.link} href={`mailto:${deployment.support.email}`}>
        {t('profileSettings.emailSupport')}
      </a>
      <a className={styles.link} href={ApiRoutes.FEEDBACK} target="_blank" rel="noopener noreferrer">
        {t('profileSettings.sendFeedback')}
      </a>
      {isDesktopApp() && (
        <TextButton onLinkClick={() => setModalState('changelogModal', { open: true })}>
          {t('profileSettings.whatsNew')}
        </TextButton>
      )}
    </ProfileBlockLayout>
  )
}
