/*
 * Offers the recording codes in a dropdown and disables those that other clips of the PBX occupy.
 * Until the clips have loaded, the list counts as empty, so no code is disabled.
 */
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { soundClipsQuery } from '@/core/records/sound-clips'
import { FormField } from '@/ui/fields/form-field'
import { Dropdown } from '@/ui/select/dropdown'
import { formatFeatureCode, SOUND_CLIP_RECORDING_CODES } from '../feature-codes'

interface FeatureCodeFieldProps {
  pbxId: number
  /** The id of the edited clip, whose own code stays available. */
  editedClipId: number | undefined
  value: number
  error: string | undefined
  onChange: (code: number) => void
}

/** Codes of other clips are disabled and show the name of their clip. */
export function SoundClipFeatureCodeField({
  pbxId,
  editedClipId,
  value,
  error,
  onChange,
}: FeatureCodeFieldProps) {
  const { t } = useTranslation()
  const { data: clips = [] } = useQuery(soundClipsQuery(pbxId))
  const items = SOUND_CLIP_RECORDING_CODES.map(code => {
    const label = code === 0 ? t('soundClips.create.featureCodeNone') : formatFeatureCode(code)
    // Code 0 means none, so any number of clips may have it and it is never looked up. For
    // example, if clip 7 has code 103, `*103` is disabled with that clip's name while clip 8 is
    // edited, but stays selectable while clip 7 itself is edited.
    const clipWithCode =
      code !== 0 && clips.find(({ id, feature_code }) => feature_code === code && id !== editedClipId)
    return {
      value: code,
      content: clipWithCode
        ? t('soundClips.create.codeTaken', { code: label, name: clipWithCode.name })
        : label,
      clickDisabled: Boolean(clipWithCode),
    }
  })
  return (
    <FormField label={t('soundClips.create.featureCodeLabel')} error={error}>
      <Dropdown items={items} selectedValue={value} onSelect={onChange} searchable={false} />
    </FormField>
  )
}
