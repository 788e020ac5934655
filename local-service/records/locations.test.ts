import { afterEach, beforeEach, expect, it } from 'vitest'
import type { LocationPhoneNumber, PbxLocation } from '@/core/service/pbx-locations'
import type { Page } from '../../renderer/core/service/pagination'
import { DENTAL_PBX_ID } from '../seed'
import { sendRequestAs } from '../send-request-as'
import { type LocalService, startLocalService } from '../service'
import locations from './locations'

let service: LocalService

beforeEach(async () => {
  service = await startLocalService()
})
afterEach(() => service.stop())

const MAIN_OFFICE = 1
const ANNEX = 2
const path = '/app/v1/locations/'

async function countLines(): Promise<Record<string, number>> {
  const page: Page<PbxLocation> = await sendRequestAs(
    service,
    'anna',
    'GET',
    `${path}?pbx_id=${DENTAL_PBX_ID}`,
  )
  return Object.fromEntries(page.results.map(({ name, extension_count }) => [name, extension_count]))
}

it('moves the extensions of a deleted location to another one', async () => {
  expect(await countLines()).toEqual({ 'Main Office': 3, Annex: 1 })
  expect(await sendRequestAs(service, 'anna', 'DELETE', `${path}${MAIN_OFFICE}/`)).toBe(400)
  expect(
    await sendRequestAs(service, 'anna', 'DELETE', `${path}${MAIN_OFFICE}/?new_location_id=${MAIN_OFFICE}`),
  ).toBe(400)
  expect(
    await sendRequestAs(service, 'mia', 'DELETE', `${path}${MAIN_OFFICE}/?new_location_id=${ANNEX}`),
  ).toBe(403)
  await sendRequestAs(service, 'anna', 'DELETE', `${path}${MAIN_OFFICE}/?new_location_id=${ANNEX}`)
  expect(await countLines()).toEqual({ Annex: 4 })
  expect(service.get(locations).getLocation(1001)).toEqual({ id: ANNEX, name: 'Annex' })
})

it('assigns a phone number to one location only', async () => {
  const available = `${path}available-phone-numbers/?pbx_id=${DENTAL_PBX_ID}`
  const idsOf = (numbers: LocationPhoneNumber[]) => numbers.map(({ id }) => id)
  expect(idsOf(await sendRequestAs(service, 'anna', 'GET', available))).toEqual([2])
  expect(
    idsOf(await sendRequestAs(service, 'anna', 'GET', `${available}&exclude_location_id=${MAIN_OFFICE}`)),
  ).toEqual([1, 2])
  expect(await sendRequestAs(service, 'anna', 'PATCH', `${path}${ANNEX}/`, { phone_number_id: 1 })).toBe(400)
  await sendRequestAs(service, 'anna', 'PATCH', `${path}${ANNEX}/`, { phone_number_id: 2 })
  expect(await sendRequestAs(service, 'anna', 'GET', available)).toEqual([])
})
