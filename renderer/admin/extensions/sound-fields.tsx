// Fields for the sounds that callers hear: playlists while they wait, and sound clips before.
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { isPlayablePlaylist, playlistsQuery } from '@/core/records/playlists'
import { soundClipsQuery } from '@/core/records/sound-clips'
import type { Playlist } from '@/core/service/music-on-hold'
import type { FormBinding } from '@/ui/fields/form-fields'
import { RecordSelectField } from '@/ui/fields/record-field'

interface SoundFieldProps<Name extends string> {
  form: FormBinding<Record<Name, number | null>>
  name: Name
  pbxId: number
  label: string
  noneLabel?: string
  placeholder?: string
  required?: boolean
}

export function PlaylistField<Name extends string>({ pbxId, ...field }: SoundFieldProps<Name>) {
  const { t } = useTranslation()
  const playlists = useQuery(playlistsQuery(pbxId))
  const options = playlists.data?.map(playlist => ({
    id: playlist.id,
    label: isPlayablePlaylist(playlist)
      ? playlist.name
      : `${playlist.name} ${t('systemSettings.defaults.playlistNotPlayableSuffix')}`,
    isDisabled: !isPlayablePlaylist(playlist),
  }))
  const isEmpty = options?.length === 0
  return (
    <RecordSelectField
      {...field}
      options={{ ...playlists, data: options }}
      emptyMessage={isEmpty ? t('systemSettings.defaults.noPlaylists') : undefined}
      // The list is also empty after a "not found" error. The selected playlist may still exist then.
      isListPartial={isEmpty}
    />
  )
}

export function SoundClipField<Name extends string>({ pbxId, ...field }: SoundFieldProps<Name>) {
  const clips = useQuery(soundClipsQuery(pbxId))
  const options = clips.data?.map(({ id, name }) => ({ id, label: name }))
  return <RecordSelectField {...field} options={{ ...clips, data: options }} />
}

/** Returns whether the selected playlist cannot be played, for example because a colleague emptied it. */
export function isSelectedPlaylistUnplayable(
  playlists: readonly Playlist[] | undefined,
  id: number | null,
): boolean {
  const selectedPlaylist = playlists?.find(playlist => playlist.id === id)
  return selectedPlaylist !== undefined && !isPlayablePlaylist(selectedPlaylist)
}
