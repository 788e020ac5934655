import { useTranslation } from 'react-i18next'
import { isPlayablePlaylist } from '@/core/records/playlists'
import type { Playlist } from '@/core/service/music-on-hold'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { Tooltip } from '@/ui/button/tooltip'
import { Switch } from '@/ui/fields/switch'

interface DefaultSwitchProps {
  playlist: Playlist
  isBusy: boolean
  onMakeDefault: (playlist: Playlist) => void
}

/** Makes a playlist the default. The switch turns off only when another playlist becomes the default. */
export function DefaultPlaylistSwitch({ playlist, isBusy, onMakeDefault }: DefaultSwitchProps) {
  const { t } = useTranslation()
  const isPlayable = isPlayablePlaylist(playlist)
  const reason = !isPlayable ? 'Disabled' : playlist.is_default ? 'Current' : 'Set'
  const isDisabled = !isPlayable || playlist.is_default || isBusy
  return (
    <Tooltip content={t(`musicOnHold.list.default${reason}Tooltip`)}>
      <Switch
        size="sm"
        aria-label={`${t('musicOnHold.list.columnDefault')}: ${playlist.name}`}
        checked={playlist.is_default}
        onCheckedChange={() => onMakeDefault(playlist)}
        {...(isDisabled && DISABLED_BUTTON_ATTRIBUTES)}
      />
    </Tooltip>
  )
}
