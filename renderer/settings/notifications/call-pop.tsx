import { useAtom, useAtomValue, useSetAtom } from 'jotai'
import { useTranslation } from 'react-i18next'
import { usePopupWindow } from '@/core/desktop/popup-window'
import { getShellBridge } from '@/core/platform/platform'
import {
  callPopSettingAtom,
  patientInfoButtonBehaviorAtom,
  useCallPopEnabled,
} from '@/core/settings/call-popup'
import { buildPopupSettingsMessage } from '@/core/storage/lean-popup'
import { POPUP_EXAMPLE_CALLS, POPUP_EXAMPLE_MESSAGES } from '@/phone/popup-examples'
import { hasCallsAtom } from '@/telephony/calls/call-list'
import { previewPopupWithExampleCalls } from '@/telephony/phone/window-state'
import { usePartnerBranding } from '@/ui/branding/use-partner-branding'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { SettingsPanel } from '@/ui/card/settings-layout'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'
import { Switch } from '@/ui/fields/switch'
import styles from './notification-settings.module.css'
import { PopupPositionSetting } from './popup-position'

/** Settings of the small desktop window that shows incoming calls and texts. */
export function CallPop() {
  const { t } = useTranslation()
  const isOn = useCallPopEnabled()
  const hasCalls = useAtomValue(hasCallsAtom)
  const setSetting = useSetAtom(callPopSettingAtom)
  const toggleCallPop = () => {
    setSetting(setting => ({ ...setting, callPopEnabled: !isOn }))
    getShellBridge()?.send('popup-settings', buildPopupSettingsMessage(!isOn))
  }
  const { addTextToPopupQueue } = usePopupWindow()
  const showExample = () => {
    previewPopupWithExampleCalls(POPUP_EXAMPLE_CALLS)
    void addTextToPopupQueue(POPUP_EXAMPLE_MESSAGES)
  }
  return (
    <SettingsPanel id="call-pop" className={styles.panel}>
      <h3>{t('notificationSettings.callPop.title')}</h3>
      <SettingsToggleCard
        label={t('notificationSettings.callPop.description')}
        isChecked={isOn}
        onClick={toggleCallPop}
      />
      {isOn && (
        <>
          <PatientInfoBehavior />
          <PopupPositionSetting />
          <VantriButton
            variant={ButtonVariant.Default_200}
            size="sm"
            disabled={hasCalls}
            onClick={showExample}
          >
            {t('notificationSettings.callPop.showExampleButton')}
          </VantriButton>
        </>
      )}
    </SettingsPanel>
  )
}

/** Only shown if the practice has configured the URL of its patient records. */
function PatientInfoBehavior() {
  const { t } = useTranslation()
  const { deepLinkPattern } = usePartnerBranding()
  const [behavior, setBehavior] = useAtom(patientInfoButtonBehaviorAtom)
  if (!deepLinkPattern?.trim()) return null
  return (
    <Switch
      id="patient-info-behavior"
      checked={behavior === 'answer-then-deeplink'}
      onCheckedChange={isOn => setBehavior(isOn ? 'answer-then-deeplink' : 'deeplink-only')}
    >
      {t('notificationSettings.callPop.answerOnPatientInfoButtonClick')}
    </Switch>
  )
}
