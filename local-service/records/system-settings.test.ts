import { afterEach, beforeEach, expect, it } from 'vitest'
import { HARBOR_NORTH_PBX_ID } from '../seed'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const settings = (version: number) => `/app/v${version}/pbx/${HARBOR_NORTH_PBX_ID}/system-settings/`

it('uses the same record for both versions', async () => {
  const changes = {
    default_fax_extension: 5,
    default_time_zone: 'America/Chicago',
    enable_vm_transcription: false,
  }
  const saved = await sendRequestAs(service, 'adam', 'PATCH', settings(1), changes)
  expect(saved).toMatchObject({ default_fax_extension: 5, default_time_zone: 'America/Chicago' })
  expect(await sendRequestAs(service, 'flora', 'GET', settings(2))).toMatchObject({
    default_fax_extension_id: 5,
    default_time_zone: 'America/Chicago',
  })
  expect(await sendRequestAs(service, 'adam', 'PATCH', settings(2), { call_park_timeout: '60' })).toBe(403)
  await sendRequestAs(service, 'flora', 'PATCH', settings(2), {
    call_park_timeout: '60',
    default_emergency_number: '1',
  })
  const known = await sendRequestAs(service, 'adam', 'GET', settings(1))
  expect(known.call_park_timeout).toBe('60')
  expect(known.default_emergency_number).not.toBe('1')
})
