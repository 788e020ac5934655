import { useAtom } from 'jotai'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { IconButtonVariant } from '../../button/icon-button'
import IconPbs10x from '../../icons/icon-pbs-1.0x'
import IconPbs15x from '../../icons/icon-pbs-1.5x'
import IconPbs125x from '../../icons/icon-pbs-1.25x'
import IconPbs175x from '../../icons/icon-pbs-1.75x'
import IconPbs20x from '../../icons/icon-pbs-2.0x'
import { IconMenuButton } from '../../menu/icon-menu-button'

/** The order must not change, because the index of the selected speed is stored. */
const PLAYBACK_SPEEDS = [
  { speed: 1, label: '1.0x', icon: IconPbs10x },
  { speed: 1.25, label: '1.25x', icon: IconPbs125x },
  { speed: 1.5, label: '1.5x', icon: IconPbs15x },
  { speed: 1.75, label: '1.75x', icon: IconPbs175x },
  { speed: 2, label: '2.0x', icon: IconPbs20x },
] as const

const playbackSpeedIndexAtom = storedAtom(StorageKey.AudioPlayerPlaybackSpeed, 0, stored =>
  typeof stored === 'number' && stored in PLAYBACK_SPEEDS ? stored : undefined,
)

/** Selects the playback speed. It is stored, and applies to all players. */
export function SpeedMenu({ media }: { media: HTMLMediaElement }) {
  const { t } = useTranslation()
  const [chosenIndex, setChosenIndex] = useAtom(playbackSpeedIndexAtom)
  const { speed, icon } = PLAYBACK_SPEEDS[chosenIndex] ?? PLAYBACK_SPEEDS[0]
  useEffect(() => {
    // The browser resets the speed to the default one when it loads another recording.
    media.defaultPlaybackRate = speed
    media.playbackRate = speed
  }, [media, speed])
  return (
    <IconMenuButton
      icon={icon}
      variant={IconButtonVariant.Default_100}
      tooltipText={t('audioPlayer.changePlaybackSpeed')}
      items={PLAYBACK_SPEEDS.map(({ label }, index) => ({
        value: index,
        content: label,
        hide: index === chosenIndex,
      }))}
      onSelect={setChosenIndex}
      menuOptions={{ width: '6.25rem' }}
    />
  )
}
