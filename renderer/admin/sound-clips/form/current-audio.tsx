/*
 * Renders a labelled play button for the audio that a clip already has.
 */
import { useTranslation } from 'react-i18next'
import type { SoundClip } from '@/core/service/sound-clips'
import { SoundPreviewButton } from '../../audio/sound-preview'
import { soundClipUrlQuery } from '../sound-clip-queries'
import styles from './current-audio.module.css'

/** The stored audio, which callers hear until another file is saved. */
export function CurrentSoundClipAudio({ pbxId, clip }: { pbxId: number; clip: SoundClip }) {
  const { t } = useTranslation()
  // One of the two fields is enough to show the button. They only decide whether audio exists: the
  // button gets its source from `soundClipUrlQuery` by the clip's id, not from these values.
  if (!clip.file_url && !clip.location) return null
  return (
    // biome-ignore lint/a11y/useSemanticElements: no group of fields
    <div role="group" aria-label={t('soundClips.edit.currentAudio')} className={styles.audio}>
      <span aria-hidden>{t('soundClips.edit.currentAudio')}</span>
      <SoundPreviewButton
        query={soundClipUrlQuery(pbxId, clip.id)}
        playLabel={t('soundClips.edit.playCurrentAudio')}
        closeLabel={t('soundClips.edit.stopAudio')}
        errorMessage={t('soundClips.edit.audioLoadError')}
      />
    </div>
  )
}
