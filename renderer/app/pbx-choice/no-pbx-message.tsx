import { Mail, Phone } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AuthAnalyticsEvent } from '@/core/analytics/authentication-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { deployment, SUPPORT_PHONE_NUMBER } from '@/core/platform/deployment'
import styles from './pbx-prompt.module.css'

const track = (event: AuthAnalyticsEvent) => telemetry.track(AnalyticsNamespace.AUTHENTICATION, event)

export function NoPbxMessage() {
  const { t } = useTranslation()
  return (
    <div className={styles.noPbx} role="status">
      <p>
        {t(
          'pbxPrompt.noPbxMessage',
          'You are not currently a member of any phone system (PBX). To use this app, please contact the person in your office who manages the phone system to add you.',
        )}
      </p>
      <p>
        {t(
          'pbxPrompt.noPbxErrorMessage',
          'If you believe this is an error, contact Vantri Support for further assistance.',
        )}
      </p>
      <a
        href={`tel:${SUPPORT_PHONE_NUMBER.digits}`}
        onClick={() => track(AuthAnalyticsEvent.CallSupportClicked)}
      >
        <Phone size={16} aria-hidden />
        {t('pbxPrompt.callSupport', 'Call support')} {SUPPORT_PHONE_NUMBER.formatted}
      </a>
      <a
        href={`mailto:${deployment.support.email}`}
        onClick={() => track(AuthAnalyticsEvent.EmailSupportClicked)}
      >
        <Mail size={16} aria-hidden />
        {t('pbxPrompt.emailSupport', 'Email support')}
      </a>
    </div>
  )
}
