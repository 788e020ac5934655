import { useAtomValue } from 'jotai'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showSuccessToast } from '@/core/announcements/toasts'
import { disableHotkey, isHotkeyUnavailableAtom, setHotkey } from '@/core/desktop/copied-number-hotkey'
import { experimentsAtom } from '@/core/settings/experiments'
import { StatusBadge } from '@/ui/badge/status-badge'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import styles from './experiments.module.css'
import { type KeyCombination, NO_HOTKEY, parseHotkey, serializeHotkey } from './hotkey'
import { HotkeyKeys } from './hotkey-keys'
import { HotkeySelector } from './hotkey-selector'

export function HotkeySetting() {
  const { t } = useTranslation()
  const { enabled, keyCombo: savedKeys } = useAtomValue(experimentsAtom).globalPhoneCapture
  const isUnavailable = useAtomValue(isHotkeyUnavailableAtom)
  const isOn = enabled && !isUnavailable
  const [editedHotkey, setEditedHotkey] = useState<KeyCombination>()
  const hotkey = editedHotkey ?? parseHotkey(savedKeys) ?? NO_HOTKEY
  const newKeys = serializeHotkey(hotkey)
  const canSet = newKeys !== undefined && newKeys !== savedKeys
  const disable = () => {
    disableHotkey(savedKeys)
    showSuccessToast({ message: t('global.toast.globalPhoneHotKeyDisabled') })
  }
  const clear = () => {
    disableHotkey()
    setEditedHotkey(undefined)
    showSuccessToast({ message: t('experimentsState.globalPhoneCapture.toast.hotkeyCleared') })
  }
  return (
    <div className={styles.setting}>
      <p className={styles.fact}>
        <b>{t('experimentsState.globalPhoneCapture.activeSettingTitle')}</b>
        <StatusBadge
          status={isOn ? 'on' : 'off'}
          config={{
            on: { label: t('experimentsState.globalPhoneCapture.status.enabled'), colorPalette: 'green' },
            off: { label: t('experimentsState.globalPhoneCapture.status.disabled'), colorPalette: 'red' },
          }}
        />
      </p>
      {savedKeys && (
        <p className={styles.fact}>
          {t('experimentsState.globalPhoneCapture.activeAndSet')}:{' '}
          <HotkeyKeys tone="active" keys={savedKeys} />
        </p>
      )}
      {canSet && (
        <p className={styles.fact}>
          {t('experimentsState.globalPhoneCapture.unsavedChanges')}{' '}
          <HotkeyKeys tone="change" keys={newKeys} />
        </p>
      )}
      <hr className={styles.divider} />
      <HotkeySelector hotkey={hotkey} onChange={setEditedHotkey} />
      <div className={styles.buttons}>
        <VantriButton
          size="sm"
          variant={ButtonVariant.Success_200}
          disabled={!canSet}
          onClick={() => newKeys && void setHotkey(newKeys)}
        >
          {t('experimentsState.globalPhoneCapture.button.setHotkey')}
        </VantriButton>
        <VantriButton
          size="sm"
          variant={isOn ? ButtonVariant.Destructive_200 : ButtonVariant.Success_200}
          disabled={!savedKeys}
          onClick={() => (isOn ? disable() : savedKeys && void setHotkey(savedKeys))}
        >
          {t(`experimentsState.globalPhoneCapture.button.${isOn ? 'disableFeature' : 'enableFeature'}`)}
        </VantriButton>
        <VantriButton size="sm" variant={ButtonVariant.Destructive_200} disabled={!savedKeys} onClick={clear}>
          {t('experimentsState.globalPhoneCapture.button.clearHotkey')}
        </VantriButton>
      </div>
    </div>
  )
}
