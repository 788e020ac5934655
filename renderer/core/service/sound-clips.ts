import type { ApiTransport } from '../http/transport'
import type { ListQuery } from './paging'
import { createOperations } from './route'

export interface SoundClipRoutes {
  'GET /app/v1/sound-clips/': { query: ListQuery & { pbx_id?: number | undefined } }
  'POST /app/v1/sound-clips/': { body: object }
  'GET /app/v1/sound-clips/{id}/': unknown
  'PATCH /app/v1/sound-clips/{id}/': { body: object }
  'DELETE /app/v1/sound-clips/{id}/': unknown
}

export function createSoundClips(transport: ApiTransport) {
  const { call, find, send } = createOperations<SoundClipRoutes>(transport)
  return {
    getSoundClips: find('GET /app/v1/sound-clips/'),
    getSoundClip: call('GET /app/v1/sound-clips/{id}/'),
    createSoundClip: send('POST /app/v1/sound-clips/'),
    updateSoundClip: send('PATCH /app/v1/sound-clips/{id}/'),
    deleteSoundClip: call('DELETE /app/v1/sound-clips/{id}/'),
    transport,
  }
}
