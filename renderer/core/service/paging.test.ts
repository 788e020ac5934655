import { expect, it } from 'vitest'
import { collectPages, nextPageOffset, previousPageOffset } from './paging'

it.each([
  ['https://api.vantri.example/pbxes/?limit=25&offset=50', 50],
  ['/pbxes/?offset=50', 50],
  ['https://api.vantri.example/pbxes/?limit=25', 0],
  [null, undefined],
])('finds the page that %s leads to', (address, offset) => {
  expect(nextPageOffset({ next: address })).toBe(offset)
  expect(previousPageOffset({ previous: address })).toBe(offset)
})

it.each([
  ['of which the service gives less than it was asked for', { last: 7, asked: [0, 3, 6] }],
  ['that never ends', { last: 2, asked: [0, 3] }],
])('reads every entry once of a list %s', async (_, { last, asked }) => {
  const offsets: number[] = []
  const entries = await collectPages(async offset => {
    offsets.push(offset)
    const ids = [offset, offset + 1, offset + 2].map(id => Math.min(id, last))
    return { next: last === 7 && offset > 3 ? null : '/?offset=100', results: ids.map(id => ({ id })) }
  })
  expect(entries.map(({ id }) => id)).toEqual(Array.from({ length: last + 1 }, (_, id) => id))
  expect(offsets).toEqual(asked)
})
