/*
 * Static content that `NewTextDialog` shows in place of its fields, with a link that opens the
 * help center in a new tab.
 */
import { useTranslation } from 'react-i18next'
import { ApiRoutes } from '@/core/session/api-routes'
import styles from './new-text-dialog.module.css'

/** Explains to users without a message group how to join one. */
export function NoMessageGroupHint() {
  const { t } = useTranslation()
  // The address is shown as text within a sentence, so the scheme is left out.
  const adminUrl = ApiRoutes.ADMIN.replace('https://', '')
  return (
    <div className={styles.hint}>
      <p>{t('newThreadModal.contactText1')}</p>
      <p>{t('newThreadModal.contactText2', { replace: { adminUrl } })}</p>
      <a href={ApiRoutes.HELP_CENTER} target="_blank" rel="noopener noreferrer">
        {t('newThreadModal.contactLinkText')}
      </a>
    </div>
  )
}
