import { useTranslation } from 'react-i18next'
import { MessagingAnalyticsEvent } from '@/core/analytics/messaging-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { VantriButton } from '@/ui/button/vantri-button'
import styles from './texting-upsell.module.css'

/** Shown in place of the texts if the plan of the office doesn't include texting. */
export function TextingUpsell() {
  const { t } = useTranslation()
  const track = () =>
    telemetry.track(AnalyticsNamespace.MESSAGING, MessagingAnalyticsEvent.UpgradeButtonClicked)
  return (
    <section className={styles.panel}>
      <h2>
        <strong>{t('vantriPlusAds.stayRelevant')}</strong> {t('vantriPlusAds.inTodaysWorld')}
      </h2>
      <div className={styles.text}>
        <h3>{t('vantriPlusAds.bodyHeading')}</h3>
        <p>{t('vantriPlusAds.paragraph1')}</p>
        <p>{t('vantriPlusAds.paragraph2')}</p>
        <VantriButton onClick={track}>{t('vantriPlusAds.learnMore')}</VantriButton>
      </div>
    </section>
  )
}
