import { useTranslation } from 'react-i18next'
import { ExperimentPanelLayout } from './experiment-panel-layout'
import styles from './experiments.module.css'
import { HotkeySetting } from './hotkey-setting'

/** Sets the hotkey that enters a number copied in another program into the phone, ready to dial. */
export function CopiedNumberHotkeyPanel() {
  const { t } = useTranslation()
  return (
    <ExperimentPanelLayout title={t('experimentsState.globalPhoneCapture.title')}>
      <p>{t('experimentsState.globalPhoneCapture.description.intro')}</p>
      <p>{t('experimentsState.globalPhoneCapture.description.howToUse')}</p>
      <p>{t('experimentsState.globalPhoneCapture.description.afterSet')}</p>
      <HotkeySetting />
      <hr className={styles.divider} />
      <p>
        <i>{t('experimentsState.globalPhoneCapture.description.note')}</i>
      </p>
    </ExperimentPanelLayout>
  )
}
