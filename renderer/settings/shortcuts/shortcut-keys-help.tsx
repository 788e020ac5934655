import { useTranslation } from 'react-i18next'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { AudioPlayer } from '@/ui/player/audio-player'
import SAMPLE_URL from '../../../assets/sample-recording.mp3'
import { KeyCap } from '../key-cap/key-cap'
import styles from './shortcut-keys-help.module.css'

/** The position in the sample recording at which the call is answered. */
const ANSWERED_AT_MS = 5_251

const SHORTCUTS = [
  { keys: ['spaceBar'], action: 'playPause' },
  { keys: ['m'], action: 'muteUnmute' },
  { keys: ['leftArrow'], action: 'rewind10s' },
  { keys: ['rightArrow'], action: 'advance10s' },
  { keys: ['shift', 'leftArrow'], action: 'rewind3s' },
  { keys: ['shift', 'rightArrow'], action: 'advance3s' },
] as const

/** Lists the shortcut keys of the audio player, with a recording to try them on. */
export function ShortcutKeysHelp() {
  const { t } = useTranslation()
  return (
    <SettingsPageBody>
      <SettingsPanel className={styles.panel}>
        <h3 className={styles.title}>{t('shortcutKeysHelp.title')}</h3>
        <AudioPlayer
          audioUri={SAMPLE_URL}
          variant="inline"
          answerTimestamp={ANSWERED_AT_MS}
          showInfoButton={false}
          showDownloadButton
        />
        <dl className={styles.shortcuts}>
          {SHORTCUTS.map(({ keys, action }) => (
            <div key={action} className={styles.shortcut}>
              <dt className={styles.keys}>
                {keys.map(key => (
                  <KeyCap key={key}>{t(`shortcutKeysHelp.keyboardKeys.${key}`)}</KeyCap>
                ))}
              </dt>
              <dd>{t(`shortcutKeysHelp.${action}`)}</dd>
            </div>
          ))}
        </dl>
        <p className={styles.note}>{t('shortcutKeysHelp.scopeNote')}</p>
      </SettingsPanel>
    </SettingsPageBody>
  )
}
