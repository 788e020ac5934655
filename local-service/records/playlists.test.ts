import { afterEach, beforeEach, expect, it } from 'vitest'
import type { Playlist } from '@/core/service/music-on-hold'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const sendAsAnna = (method: string, path: string, body?: object) =>
  sendRequestAs(service, 'anna', method, path, body)

function form(fields: Record<string, string | File>): FormData {
  const formData = new FormData()
  for (const [name, value] of Object.entries(fields)) formData.append(name, value)
  return formData
}

it('returns a new address of an uploaded track each time, and sets its playlist as the default', async () => {
  const file = new File(['sound'], 'a1b2.mp3', { type: 'audio/mpeg' })
  const track = await sendAsAnna('POST', '/app/v1/pbxes/7/audio-tracks/', form({ name: 'Rain', file }))
  const readTrack = () => sendAsAnna('GET', `/app/v1/pbxes/7/audio-tracks/${track.uuid}/`)
  const [one, other] = [await readTrack(), await readTrack()]
  expect(one.file_url).not.toBe(other.file_url)
  const played = await fetch(one.file_url)
  expect([played.headers.get('content-type'), await played.text()]).toEqual(['audio/mpeg', 'sound'])

  const playlist = await sendAsAnna('POST', '/app/v1/pbxes/7/playlists/', { name: 'Weather', type: 'list' })
  const setAsDefault = () =>
    sendAsAnna('POST', '/app/v1/pbxes/7/playlists/default/', { playlist_id: playlist.id })
  expect(await setAsDefault()).toBe(400)
  await sendAsAnna('POST', `/app/v1/playlists/${playlist.id}/audio-tracks/`, { audio_track_id: track.id })
  expect(await setAsDefault()).toBe(204)
  const all: Playlist[] = await sendAsAnna('GET', '/app/v1/pbxes/7/playlists/')
  expect(all.filter(({ is_default }) => is_default)).toMatchObject([{ name: 'Weather', track_count: 1 }])

  await sendAsAnna('DELETE', `/app/v1/playlists/${playlist.id}/`)
  const left: Playlist[] = await sendAsAnna('GET', '/app/v1/pbxes/7/playlists/')
  expect(left.filter(({ is_default }) => is_default)).toMatchObject([{ system: 1 }])
  expect(await sendAsAnna('DELETE', '/app/v1/playlists/1/')).toBe(403)
})

it('accepts a feature code for one clip only, and does not delete a clip that is in use', async () => {
  const audio_file = new File(['sound'], 'c3d4.wav', { type: 'audio/wav' })
  const add = (feature_code: string) =>
    sendAsAnna('POST', '/app/v1/sound-clips/', form({ pbx_id: '7', name: 'Snow', feature_code, audio_file }))
  expect(await add('101')).toBe(400)
  const clip = await add('103')
  expect(await add('103')).toBe(400)
  const renamed = form({ name: 'Ice', feature_code: '103' })
  expect(await sendAsAnna('PATCH', `/app/v1/sound-clips/${clip.id}/`, renamed)).toMatchObject({ name: 'Ice' })
  expect(await sendAsAnna('DELETE', `/app/v1/sound-clips/${clip.id}/`)).toBe(204)
  expect(await sendAsAnna('DELETE', '/app/v1/sound-clips/1/')).toBe(409)
  await sendAsAnna('PATCH', '/app/v1/extensions/1006/', { pre_call_announcement: 3 })
  expect(await sendAsAnna('DELETE', '/app/v1/sound-clips/3/')).toBe(409)
  expect(await sendRequestAs(service, 'mia', 'DELETE', '/app/v1/sound-clips/2/')).toBe(403)
})
