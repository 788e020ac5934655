import { useAtomValue, useSetAtom } from 'jotai'
import { Headset, MessageSquareText, Wifi } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { isDesktopApp } from '@/core/platform/platform'
import { sipConnectionRefreshAtom, sipRegistrationErrorAtom } from '@/telephony/sip/sip-state'
import type { HealthLevel } from '../health'
import { HealthDot } from '../health-indicator'
import { useHealthByConnection, useOverallHealthLevel } from '../use-health'
import { AppUpdatesRow } from './app-updates-row'
import styles from './basic-view.module.css'
import { StatusRow } from './status-row'

const OVERALL = {
  healthy: 'statusPanel.overallHealthy',
  degraded: 'statusPanel.overallDegraded',
  down: 'statusPanel.overallDown',
  idle: 'statusPanel.overallIdle',
  unknown: 'statusPanel.overallUnknown',
} as const satisfies Record<HealthLevel, string>

/** Shows users whether everything works, and what to do if not. */
export function BasicStatusView() {
  const { t } = useTranslation()
  const { internet, phoneService, messaging } = useHealthByConnection()
  const reconnect = useSetAtom(sipConnectionRefreshAtom)
  const level = useOverallHealthLevel()
  const hasPhoneError = phoneService.level === 'degraded'
  return (
    <>
      <div className={styles.summary} data-level={level}>
        <span className={styles.circle}>
          <HealthDot level={level} />
        </span>
        <strong>{t(OVERALL[level])}</strong>
        <p>{t(level === 'healthy' ? 'statusPanel.summaryGood' : 'statusPanel.summaryProblem')}</p>
      </div>
      <ul className={styles.rows}>
        <StatusRow icon={Wifi} title={t('statusPanel.rowInternet')} health={internet} />
        <StatusRow
          icon={Headset}
          title={t('statusPanel.rowPhoneService')}
          health={phoneService}
          outcome={useAtomValue(sipRegistrationErrorAtom)}
          {...(hasPhoneError && {
            actions: [
              {
                label: t('webPhone.callError.reconnect'),
                onClick: () => {
                  telemetry.track(
                    AnalyticsNamespace.WEB_PHONE,
                    WebPhoneAnalyticsEvent.RestartSipClientStatusPanelClick,
                  )
                  reconnect(true)
                },
              },
            ],
          })}
        />
        <StatusRow icon={MessageSquareText} title={t('statusPanel.rowMessaging')} health={messaging} />
        {isDesktopApp() && <AppUpdatesRow />}
      </ul>
    </>
  )
}
