import { expect, it } from 'vitest'
import type { Extension } from '@/core/service/extensions'
import {
  countLineFilters,
  getClearedLineFilter,
  getInitialLineFilter,
  getLineFilterOptions,
  parseIdParams,
} from './line-filter'

it('reads the ids of users from an address, and ignores invalid ones', () => {
  expect(parseIdParams(['3,4', 'x,-1,0', '5'])).toEqual([3, 4, 5])
})

it.each([
  ['staff see active lines at first', getInitialLineFilter([], true), true, 'active', 1],
  ['staff see all lines of a selected user', getInitialLineFilter([5], true), true, 'all', 1],
  ['other users see only active lines', getInitialLineFilter([5], false), false, 'active', 1],
  ['a cleared filter does not count', getClearedLineFilter(true), true, 'all', 0],
  ['a filter that the user cannot change does not count', getClearedLineFilter(false), false, 'active', 0],
])('%s', (_reason, filter, isStaff, status, count) => {
  expect(filter.status).toBe(status)
  expect(countLineFilters(filter, isStaff)).toBe(count)
})

it('offers each user and location once, sorted by name, and identifies those without a name by their id', () => {
  const line = (id: number, user: Extension['assigned_user'], location?: Extension['location']) => ({
    id,
    uuid: '',
    number: '',
    name: '',
    type: 'ExtensionLine',
    assigned_user: user ?? null,
    location: location ?? null,
  })
  const uma = { id: 2, name: 'Uma' }
  const { users, locations } = getLineFilterOptions([
    line(1, uma),
    line(12, { id: 3, name: '' }, { id: 5, name: '' }),
    line(4, uma),
  ])
  expect(users).toEqual([uma, { id: 3, name: 'User 3' }])
  expect(locations).toEqual([{ id: 5, name: 'Location 5' }])
})
