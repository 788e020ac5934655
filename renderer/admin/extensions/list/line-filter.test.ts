import { expect, it } from 'vitest'
import type { Extension } from '@/core/service/extensions'
import { clearLineFilter, countFilters, createLineFilter, listFilterChoices, readIds } from './line-filter'

it('reads the users of an address, whatever else stands there', () => {
  expect(readIds(['3,4', 'x,-1,0', '5'])).toEqual([3, 4, 5])
})

it.each([
  ['staff see those in service first', createLineFilter([], true), true, 'active', 1],
  ['staff see all lines of somebody', createLineFilter([5], true), true, 'all', 1],
  ['nobody else sees lines out of service', createLineFilter([5], false), false, 'active', 1],
  ['a cleared filter counts for nothing', clearLineFilter(true), true, 'all', 0],
  ['nor does one that has no other choice', clearLineFilter(false), false, 'active', 0],
])('%s', (_reason, filter, isStaff, status, count) => {
  expect(filter.status).toBe(status)
  expect(countFilters(filter, isStaff)).toBe(count)
})

it('offers everybody once, by name, also those without one', () => {
  const line = (id: number, user: Extension['assigned_user']) => ({
    id,
    uuid: '',
    number: '',
    name: '',
    type: 'ExtensionLine',
    assigned_user: user ?? null,
  })
  const uma = { id: 2, name: 'Uma' }
  const { users } = listFilterChoices([line(1, uma), line(12, { id: 3, name: '' }), line(4, uma)])
  expect(users).toEqual([uma, { id: 3, name: 'User 12' }])
})
