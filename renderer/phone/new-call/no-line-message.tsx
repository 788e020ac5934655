import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { refetchOwnLines } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import styles from './new-call.module.css'

/** Refers a user without a line to the administrator. */
export function NoLineMessage() {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const pbxName = useUserSession(session => session.pbx?.name)
  // An administrator may have assigned a line to the user since the page was loaded. The form then replaces this text.
  useEffect(() => {
    if (pbxId !== undefined) void refetchOwnLines(getApiFamilies(), pbxId)
  }, [pbxId])
  const title = t('onboardingView.confirmModal.title')
  const reason = t('onboardingView.confirmModal.message1', { replace: { pbxName } })
  const advice = t('onboardingView.confirmModal.message2')
  const announcement = [title, reason, advice].join(' ')
  useEffect(() => announce(announcement), [announcement])
  return (
    <div className={styles.progress}>
      <p className={styles.title}>{title}</p>
      <p>{reason}</p>
      <p>{advice}</p>
    </div>
  )
}
