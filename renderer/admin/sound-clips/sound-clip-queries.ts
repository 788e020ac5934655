// Queries for the sound clips of a PBX, and requests that change them.
import { queryOptions } from '@tanstack/react-query'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { createRecordOnce } from '@/core/http/create-once'
import type { RequestOptions } from '@/core/http/transport'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { changeRecord } from '@/core/records/changes'
import { getSoundClipsKeyPrefix } from '@/core/records/sound-clips'
import type { ListQueryParams } from '@/core/service/pagination'
import type { SoundClip, SoundClipFields } from '@/core/service/sound-clips'
import { getApiFamilies } from '@/core/session/use-api'

/**
 * The ordering defaults to `name`. Any other column gets the name appended, so `-feature_code` is
 * requested as `-feature_code,name`. The query key holds the ordering as passed in, which is
 * enough because the appended part is derived from it.
 */
export function paginatedSoundClipsQuery(pbxId: number, { ordering = 'name', ...query }: ListQueryParams) {
  // Clips with equal values in the sorted column are sorted by name.
  const orderingWithName = /^-?name$/.test(ordering) ? ordering : `${ordering},name`
  return {
    queryKey: [...getSoundClipsKeyPrefix(pbxId), 'list', { ...query, ordering }],
    queryFn: async ({ signal }: { signal: AbortSignal }) => {
      const params = { pbx_id: pbxId, ...query, ordering: orderingWithName }
      return unwrapResponse(await getApiFamilies().soundClips.getSoundClips(params, { signal }))
    },
  }
}

/**
 * `updateSoundClip` takes its cache key from here, so both must keep using the same function. The
 * PBX id is part of the key alone; the request needs just the clip id.
 */
export function soundClipQuery(pbxId: number, clipId: number) {
  return queryOptions({
    queryKey: [...getSoundClipsKeyPrefix(pbxId), clipId],
    queryFn: ({ signal }) => fetchClip(clipId, signal),
  })
}

/** Creates the query for the URL of a clip's audio, which expires after a while. */
export function soundClipUrlQuery(pbxId: number, clipId: number) {
  return {
    queryKey: ['soundClipAddress', pbxId, clipId],
    queryFn: async ({ signal }: { signal: AbortSignal }) => {
      const { file_url, location } = await fetchClip(clipId, signal)
      // `||` rather than `??`, so an empty `file_url` falls back to `location` too.
      return file_url || location
    },
  }
}

async function fetchClip(clipId: number, signal: AbortSignal): Promise<SoundClip> {
  return unwrapResponse(await getApiFamilies().soundClips.getSoundClip(clipId, { signal }))
}

export function createSoundClip(
  pbxId: number,
  fields: SoundClipFields,
  options: RequestOptions,
): Promise<SoundClip> {
  const { soundClips } = getApiFamilies()
  const { name, feature_code, audio_file: file } = fields
  // The file enters the key by name and size, not by content.
  return createRecordOnce({
    key: ['soundClip', pbxId, name, feature_code, file?.name, file?.size],
    create: () => changeRecord('soundClip', soundClips.createSoundClip(pbxId, fields, options)),
    findEqual: async () => {
      const { results } = unwrapResponse(await soundClips.getSoundClips({ pbx_id: pbxId, search: name }))
      // The search only narrows the list, so name and feature code are compared exactly. A clip
      // without a feature code counts as 0.
      return results.filter(clip => clip.name === name && (clip.feature_code || 0) === feature_code)
    },
  })
}

/** Fetches the current values and sends them with the changes, so that changes by another administrator are kept. */
export async function updateSoundClip(
  pbxId: number,
  clipId: number,
  changes: Partial<SoundClipFields>,
  options: RequestOptions,
): Promise<void> {
  const { name, feature_code } = unwrapResponse(await getApiFamilies().soundClips.getSoundClip(clipId))
  // The changes come last and win over the fetched values. With a stored name `Hello` and no
  // feature code, the change `{ name: 'Welcome' }` sends `Welcome` and 0. The audio file is sent
  // only if it is among the changes.
  const fields = { name, feature_code: feature_code || 0, ...changes }
  const saved = await changeRecord(
    'soundClip',
    getApiFamilies().soundClips.updateSoundClip(clipId, fields, options),
  )
  // Reached only after the save succeeded, so a rejected one leaves the cached clip as it was.
  await updateCachedRecord(soundClipQuery(pbxId, clipId).queryKey, saved)
}

export function deleteSoundClip(clipId: number): Promise<unknown> {
  return changeRecord('soundClip', getApiFamilies().soundClips.deleteSoundClip(clipId))
}
