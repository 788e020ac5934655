import { useTranslation } from 'react-i18next'
import { deployment } from '@/core/platform/deployment'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import styles from './update-settings.module.css'

const PRODUCT = 'Vantri Vavov'

/** Emails about releases are always in English. */
const SUBJECT = `${PRODUCT} 2.4.0 is now available`
const BODY = `A new version of ${PRODUCT} (2.4.0) has been released on the prod channel.

What's new:
• Faster call connection and fewer dropped calls
• Voicemail transcription accuracy improvements
• Bug fixes and stability improvements

Unsubscribe from these emails`

interface ExampleEmailProps {
  isOpen: boolean
  onClose: () => void
}

export function ExampleReleaseEmailDialog({ isOpen, onClose }: ExampleEmailProps) {
  const { t } = useTranslation()
  const { sender, domain } = deployment.releaseEmails
  return (
    <ModalDialog
      open={isOpen}
      onClose={onClose}
      title={t('updateSettings.releaseNotifications.previewModalTitle')}
      footer={
        <VantriButton onClick={onClose}>{t('updateSettings.releaseNotifications.previewClose')}</VantriButton>
      }
    >
      <p className={styles.note}>{t('updateSettings.releaseNotifications.previewModalNote')}</p>
      <div className={styles.example}>
        <p>
          {t('updateSettings.releaseNotifications.previewFrom')} {`"${PRODUCT}" <${sender}>`}
        </p>
        <p>
          {t('updateSettings.releaseNotifications.previewSubject')} <span lang="en">{SUBJECT}</span>
        </p>
        <p className={styles.body} lang="en">
          {BODY}
        </p>
      </div>
      <strong>{t('updateSettings.releaseNotifications.previewTipsTitle')}</strong>
      <p>
        {t('updateSettings.releaseNotifications.previewSenderTip')} <strong>{sender}</strong>
      </p>
      <ul className={styles.tips}>
        <li>{t('updateSettings.releaseNotifications.previewTipContacts')}</li>
        <li>{t('updateSettings.releaseNotifications.previewTipJunk')}</li>
        <li>{t('updateSettings.releaseNotifications.previewTipSafelist', { domain })}</li>
      </ul>
    </ModalDialog>
  )
}
