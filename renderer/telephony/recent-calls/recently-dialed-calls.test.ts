/*
 * Checks how dialed numbers are stored and read back, for each PBX and user. The tests write
 * through `storeRecentlyDialedCall` and mostly read through the hook, so its filter by user is
 * covered too. They share Jotai's default store, so calls are reset after each test.
 */
import { renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { RESET } from 'jotai/utils'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import {
  type DialTarget,
  recentlyDialedCallsByPbxAtom,
  storeRecentlyDialedCall,
} from './recently-dialed-calls'
import { useRecentlyDialedContacts } from './use-recently-dialed-contacts'

const PBX = 7

const signIn = (id: number) => getDefaultStore().set(userSessionDataAtom, { pbxId: PBX, sessionUser: { id } })

beforeEach(() => signIn(1))
afterEach(() => getDefaultStore().set(recentlyDialedCallsByPbxAtom, RESET))

const call = (target: DialTarget) =>
  storeRecentlyDialedCall(PBX, target, number => (number === '101' ? 'Front Desk' : undefined))
const getContacts = (pbxId = PBX) => renderHook(() => useRecentlyDialedContacts(pbxId)).result.current
const numbers = () => getContacts().map(contact => contact.defaultNumber?.number)

it('stores the last ten numbers, each once and the latest first, but no parking lots', () => {
  // Eleven numbers, one more than the limit, so 5550110 drops out.
  for (let number = 10; number < 21; number++) call(`55501${number}`)
  // 5550112 moves to the front with a count of 2. 5901 matches the parking lot pattern and is
  // skipped, but 590 is one digit too short for it, so it is stored and pushes out 5550111.
  for (const number of ['5550112', '5901', '590']) call(number)
  expect(numbers()).toEqual(['590', '5550112', ...[20, 19, 18, 17, 16, 15, 14, 13].map(end => `55501${end}`)])
  expect(getDefaultStore().get(recentlyDialedCallsByPbxAtom).get(PBX)?.[1]?.numberOfCalls).toBe(2)
  expect(getContacts(8)).toEqual([])
})

it('does not show the calls of a colleague on the same computer', () => {
  const signIn = (id: number) =>
    getDefaultStore().set(userSessionDataAtom, { pbxId: PBX, sessionUser: { id } })
  signIn(1)
  call('5550101')
  signIn(2)
  expect(numbers()).toEqual([])
  // The limit applies to the calls of user 2 alone, so these eleven must not push out the one of
  // user 1.
  for (let number = 10; number < 21; number++) call(`55502${number}`)
  signIn(1)
  expect(numbers()).toEqual(['5550101'])
})

it('adds the names of extensions, and stores a contact with the dialed number', () => {
  const contactNumber = {
    id: 5,
    number: '5550101',
    label: 'home',
    isPrimary: true,
    isExtension: false,
    availableActions: [],
    availableQuickActions: [],
  }
  call('101')
  call('5550101')
  call({ contact: { id: -1, name: 'Lea', source: 'unknown', sourceName: 'Search' }, contactNumber })
  // A typed number reuses the contact stored for it, so Lea and the label `home` survive.
  call('5550101')
  // `isExtension` is left out, so the length of 103 decides.
  call({ contact: { id: 2, name: 'Mia' }, contactNumber: { number: '103' } })
  expect(getContacts()).toMatchObject([
    { name: 'Mia', defaultNumber: { number: '103', isExtension: true } },
    { id: 0, name: 'Lea', defaultNumber: contactNumber },
    { name: 'Front Desk', source: 'extensions', defaultNumber: { isExtension: true } },
  ])
})

it('stores a number once, with its name, even if its format is different', () => {
  call({ contact: { id: 2, name: 'Ana Ruiz' }, contactNumber: { number: '+12025550147' } })
  // The first two count as Ana's number and keep her name. The last one lacks the area code and
  // becomes a nameless entry.
  for (const number of ['(202) 555-0147', '2025550147', '5550147']) call(number)
  expect(getContacts().map(({ name }) => name)).toEqual(['', 'Ana Ruiz'])
})

it('migrates the list of older versions, and keeps the lists of other PBXs', () => {
  // Must come before the old list is written, or PBX 8 would take it over.
  storeRecentlyDialedCall(8, '5550108', () => undefined)
  const defaultNumber = { number: '5550101' }
  // Without a `userId`, the call is shown to every user.
  const former = [{ contact: { id: 1, name: 'Lea', defaultNumber }, callTime: '', numberOfCalls: 3 }]
  localStorage.setItem('recentCallsList', JSON.stringify(former))
  call('5550102')
  expect(numbers()).toEqual(['5550102', '5550101'])
  expect(localStorage.getItem('recentCallsList')).toBeNull()
  expect(getDefaultStore().get(recentlyDialedCallsByPbxAtom).get(8)).toHaveLength(1)
})
