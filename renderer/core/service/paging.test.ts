import { expect, it } from 'vitest'
import { nextPageOffset, previousPageOffset } from './paging'

it.each([
  ['https://api.vantri.example/pbxes/?limit=25&offset=50', 50],
  ['/pbxes/?offset=50', 50],
  ['https://api.vantri.example/pbxes/?limit=25', 0],
  [null, undefined],
])('finds the page that %s leads to', (address, offset) => {
  expect(nextPageOffset({ next: address })).toBe(offset)
  expect(previousPageOffset({ previous: address })).toBe(offset)
})
