import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { refetchOwnLines } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useCanUseWebPhone } from '@/core/settings/app-settings'
import { ActivatePhoneButton } from '@/phone/activate-phone-button'
import { ExtensionSelector } from '@/phone/extension-selector'
import { useFocusAfterPhoneToggle } from '@/phone/focus-after-phone-toggle'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { AutoAnswer } from './auto-answer'
import { IncomingCalls } from './incoming-calls'
import { OutgoingCalls } from './outgoing-calls'
import styles from './phone-settings.module.css'
import { Presence } from './presence'
import { TitledPanel } from './titled-panel'

export function PhoneSettings({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  const isOn = useCanUseWebPhone()
  const head = useRef<HTMLDivElement>(null)
  useFocusAfterPhoneToggle(head, isOn)
  // An administrator may have assigned another line since the page was loaded.
  useEffect(() => void refetchOwnLines(getApiFamilies(), pbxId), [pbxId])
  return (
    <SettingsPageBody title={t('baseSettings.phone')}>
      <SettingsPanel ref={head} className={styles.head}>
        {isOn ? (
          <>
            <h3>{t('phoneSettingItems.yourExtension')}</h3>
            <ExtensionSelector />
          </>
        ) : (
          <ActivatePhoneButton
            label={t('phoneSettingItems.activateWebPhone')}
            noLineTexts="phoneSettingItems.confirmationModal"
          />
        )}
      </SettingsPanel>
      {isOn ? (
        <>
          <IncomingCalls />
          <OutgoingCalls />
          <Presence pbxId={pbxId} />
        </>
      ) : (
        <TitledPanel id="click-to-call" title={t('phoneSettings.clickToCall')}>
          <AutoAnswer />
        </TitledPanel>
      )}
    </SettingsPageBody>
  )
}
