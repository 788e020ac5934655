import { afterEach, beforeEach, expect, it } from 'vitest'
import type { Device } from '@/core/service/devices'
import type { Page } from '../../renderer/core/service/pagination'
import { CLINICS_PBX_ID } from '../seed'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'
import devices from './devices'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const PHONES = `/app/v1/pbxes/${CLINICS_PBX_ID}/devices/`
const find = async (query: string): Promise<Page<Device>> =>
  sendRequestAs(service, 'grace', 'GET', `${PHONES}?${query}`)

it('filters, searches and sorts phones', async () => {
  expect((await find('limit=25')).count).toBe(600)
  const { results } = await find('manufacturer_id=2&warranty=expired&ordering=-device_model__name')
  expect(results[0]).toMatchObject({ device_model_name: 'Desk 12' })
  expect(results.length).toBeGreaterThan(0)
  const mac = results[0]?.device_mac_address ?? ''
  expect((await find(`search=${mac}`)).results).toMatchObject([{ device_mac_address: mac }])
  expect((await find('provisioning=changes_pending')).results.every(phone => phone.has_new_config)).toBe(true)
})

it('applies no change if one of the phones rejects it', async () => {
  const [first, second] = (await find('search=Desk 7')).results
  service.get(devices).rejectChangesOf('Desk 7')
  const rows = [second, first].map(phone => ({ id: phone?.id, jitter: 'low' }))
  expect(await sendRequestAs(service, 'grace', 'PATCH', `${PHONES}mass-edit/`, rows)).toBe(400)
  expect((await find('jitter=low')).count).toBe(0)
})

it('reports a MAC address that another phone uses', async () => {
  const [phone] = (await find('search=Night desk')).results
  const check = `${PHONES}validate-mac-address/?mac_address=${phone?.device_mac_address.toLowerCase()}`
  expect(await sendRequestAs(service, 'grace', 'GET', check)).toMatchObject({ error: true })
  expect(await sendRequestAs(service, 'grace', 'GET', `${check}&device_id=${phone?.id}`)).toEqual({
    error: false,
  })
  const copy = { station_label: 'Copy', device_mac_address: phone?.device_mac_address }
  expect(await sendRequestAs(service, 'grace', 'POST', PHONES, copy)).toBe(400)
})
