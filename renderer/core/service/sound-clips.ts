/*
 * Reads and changes sound clips. Creating and updating differ from the other calls: `toForm` packs
 * the fields into form data, which can carry a recording, and `uploadWithStallTimeout` runs the
 * request. The remaining calls come straight from the route builders.
 */
import { toRandomlyNamedFile } from '../formats/audio-files'
import type { ApiTransport, RequestOptions } from '../http/transport'
import { uploadWithStallTimeout } from '../http/upload-with-stall-timeout'
import type { ListQueryParams, Page } from './pagination'
import { createRequestBuilders, type Id } from './route'

/** A greeting or an announcement. */
export interface SoundClip {
  id: number
  uuid: string
  pbx_id: number
  name: string
  /** The number that users dial after `*` to record the clip again, or 0. */
  feature_code: number
  /** A signed URL that expires. */
  file_url?: string | null
  /** Used if `file_url` is missing. */
  location?: string | null
  created_at?: string
  updated_at?: string
}

/**
 * An update needs the name and the feature code too, since `toForm` writes both each time. Only
 * the recording is optional.
 */
export interface SoundClipFields {
  name: string
  feature_code: number
  audio_file?: File | undefined
}

export interface SoundClipRoutes {
  'GET /app/v1/sound-clips/': {
    query: ListQueryParams & { pbx_id?: number | undefined }
    response: Page<SoundClip>
  }
  'POST /app/v1/sound-clips/': { body: FormData; response: SoundClip }
  'GET /app/v1/sound-clips/{id}/': { response: SoundClip }
  'PATCH /app/v1/sound-clips/{id}/': { body: FormData; response: SoundClip }
  'DELETE /app/v1/sound-clips/{id}/': unknown
}

export function createSoundClipApi(transport: ApiTransport) {
  const { call, list, remove, save, send } = createRequestBuilders<SoundClipRoutes>(transport)
  return {
    getSoundClips: list('GET /app/v1/sound-clips/'),
    getSoundClip: call('GET /app/v1/sound-clips/{id}/'),
    // The request must receive `uploadOptions`, not `options`, because these are what the timeout
    // wrapper hands to it.
    createSoundClip: (pbxId: number, fields: SoundClipFields, options?: RequestOptions) =>
      uploadWithStallTimeout(options, uploadOptions =>
        send('POST /app/v1/sound-clips/')(toForm(fields, pbxId), uploadOptions),
      ),
    // Gives `toForm` no PBX id, so the form has no `pbx_id` and the path alone identifies the
    // clip.
    updateSoundClip: (id: Id, fields: SoundClipFields, options?: RequestOptions) =>
      uploadWithStallTimeout(options, uploadOptions =>
        save('PATCH /app/v1/sound-clips/{id}/')(id, toForm(fields), uploadOptions),
      ),
    deleteSoundClip: remove('DELETE /app/v1/sound-clips/{id}/'),
  }
}

/**
 * Form data holds text or files, hence the conversions: a feature code of 0 is sent as '0', not
 * left out.
 */
function toForm({ name, feature_code, audio_file }: SoundClipFields, pbxId?: number): FormData {
  const form = new FormData()
  if (pbxId !== undefined) form.append('pbx_id', String(pbxId))
  form.append('name', name)
  form.append('feature_code', String(feature_code))
  // Without a file the field must be absent, since appending undefined would send the text
  // 'undefined'.
  if (audio_file) form.append('audio_file', toRandomlyNamedFile(audio_file))
  return form
}
