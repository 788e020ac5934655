/*
 * Renders the phone page in one of two forms, depending on whether the web phone is set up. With
 * it, the user gets the extension selector and the panels for incoming calls, outgoing calls and
 * quick dial favorites. Without it, the header offers activation, and the auto-answer setting gets
 * a panel of its own. The user's lines are fetched again when the page opens or the PBX changes,
 * whichever form is shown.
 */
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useFocusAfterChange } from '@/core/keyboard/focus-after-change'
import { refetchOwnLines } from '@/core/session/load-session'
import { getApiFamilies } from '@/core/session/use-api'
import { useIsWebPhoneSetUp } from '@/core/settings/app-settings'
import { ActivatePhoneButton } from '@/phone/activate-phone-button'
import { ExtensionSelector } from '@/phone/extension-selector'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { ClickToCallAutoAnswerSetting } from './click-to-call-auto-answer'
import { IncomingCallSettings } from './incoming-calls'
import { OutgoingCallSettings } from './outgoing-calls'
import styles from './phone-settings.module.css'
import { QuickDialFavoritesSettings } from './quick-dial-favorites'
import { TitledPanel } from './titled-panel'

export function PhoneSettings({ pbxId }: { pbxId: number }) {
  const { t } = useTranslation()
  // One flag drives both the header and the panels below it, so that the two cannot disagree
  // within a render.
  const isOn = useIsWebPhoneSetUp()
  const header = useRef<HTMLDivElement>(null)
  // A change of `isOn` swaps the content of the header, which removes a button that had the focus.
  // The header element itself stays mounted in both forms, so the ref remains valid across the
  // change.
  useFocusAfterChange(header, isOn)
  // An administrator may have assigned another line since the page was loaded.
  useEffect(() => void refetchOwnLines(getApiFamilies(), pbxId), [pbxId])
  return (
    <SettingsPageBody title={t('baseSettings.phone')}>
      <SettingsPanel ref={header} className={styles.header}>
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
          <IncomingCallSettings />
          <OutgoingCallSettings />
          <QuickDialFavoritesSettings pbxId={pbxId} />
        </>
      ) : (
        <TitledPanel id="click-to-call" title={t('phoneSettings.clickToCall')}>
          <ClickToCallAutoAnswerSetting />
        </TitledPanel>
      )}
    </SettingsPageBody>
  )
}
