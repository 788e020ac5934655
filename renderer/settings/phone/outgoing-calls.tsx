/*
 * Renders the panel for calls that the user starts: a dropdown for where they are placed, and a
 * switch for selecting a caller ID. Both values live in the stored app settings, which the
 * components read through `useAppSetting` and write through `changeAppSettings`, so neither keeps
 * a local copy. Turning the switch off also clears the number kept separately in
 * `storedCallerIdAtom`.
 */
import { useSetAtom } from 'jotai'
import { RESET } from 'jotai/utils'
import { useTranslation } from 'react-i18next'
import { ClickToCallMode, changeAppSettings, useAppSetting } from '@/core/settings/stored-settings'
import { storedCallerIdAtom } from '@/telephony/caller-id/use-last-outbound-phone-number'
import { SettingsToggleCard } from '@/ui/card/settings-toggle-card'
import { Field } from '@/ui/fields/field'
import { Dropdown } from '@/ui/select/dropdown'
import { ClickToCallAutoAnswerSetting } from './click-to-call-auto-answer'
import styles from './phone-settings.module.css'
import { TitledPanel } from './titled-panel'

export function OutgoingCallSettings() {
  const { t } = useTranslation()
  // Besides the dropdown's selection, this decides whether the auto-answer setting is rendered: it
  // appears for CLICK_TO_CALL and is left out for WEBPHONE.
  const mode = useAppSetting(settings => settings.clickToCall.clickToCallMode)
  return (
    <TitledPanel id="outgoing-calls" title={t('phoneSettings.outgoingCalls')}>
      <Field.Root>
        <Field.Label>{t('phoneSettings.defaultOutboundPhone')}</Field.Label>
        <Dropdown
          items={[
            { value: ClickToCallMode.CLICK_TO_CALL, content: t('phoneSettings.sendToDeskPhone') },
            { value: ClickToCallMode.WEBPHONE, content: t('phoneSettings.useWebPhone') },
          ]}
          selectedValue={mode}
          onSelect={clickToCallMode => changeAppSettings('clickToCall', { clickToCallMode })}
        />
      </Field.Root>
      {mode === ClickToCallMode.CLICK_TO_CALL && <ClickToCallAutoAnswerSetting />}
      <CallerId />
    </TitledPanel>
  )
}

function CallerId() {
  const { t } = useTranslation()
  const isSelectionEnabled = useAppSetting(settings => settings.webPhone.enableCallerIdSelection)
  const storeCallerId = useSetAtom(storedCallerIdAtom)
  return (
    <div id="caller-id" className={styles.block}>
      <h4 className={styles.subtitle}>{t('phoneSettings.callerId')}</h4>
      <SettingsToggleCard
        label={t('phoneSettings.enableCallerIdSelection')}
        subLabel={t('phoneSettings.enableCallerIdSelectionDescription')}
        isChecked={isSelectionEnabled}
        onClick={() => {
          // Without the reset, the stored number would still be selected, but no longer visible.
          if (isSelectionEnabled) storeCallerId(RESET)
          // Writes the opposite of the rendered value. If that was true, the stored number has
          // just been reset and false is written; if it was false, the number is left alone and
          // only true is written.
          changeAppSettings('webPhone', { enableCallerIdSelection: !isSelectionEnabled })
        }}
      />
    </div>
  )
}
