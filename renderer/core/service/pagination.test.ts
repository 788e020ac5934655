import { expect, it } from 'vitest'
import { fetchAllListPages, nextPageOffset, parseListResponse, previousPageOffset } from './pagination'

it.each([
  ['https://api.vantri.example/pbxes/?limit=25&offset=50', 50],
  ['/pbxes/?offset=50', 50],
  ['https://api.vantri.example/pbxes/?limit=25', 0],
  [null, undefined],
])('reads the offset of the page from %s', (url, offset) => {
  expect(nextPageOffset({ next: url })).toBe(offset)
  expect(previousPageOffset({ previous: url })).toBe(offset)
})

it.each([
  ['whose pages are shorter than requested', { last: 7, expectedOffsets: [0, 3, 6] }],
  ['that never ends', { last: 2, expectedOffsets: [0, 3] }],
])('returns each entry once for a list %s', async (_, { last, expectedOffsets }) => {
  const offsets: number[] = []
  const entries = await fetchAllListPages(async offset => {
    offsets.push(offset)
    const ids = [offset, offset + 1, offset + 2].map(id => Math.min(id, last))
    return { next: last === 7 && offset > 3 ? null : '/?offset=100', results: ids.map(id => ({ id })) }
  })
  expect(entries.map(({ id }) => id)).toEqual(Array.from({ length: last + 1 }, (_, id) => id))
  expect(offsets).toEqual(expectedOffsets)
})

const [ada, ben] = [{ id: 1 }, { id: 2 }]

it.each([
  ['an array', [ada, ben], { results: [ada, ben], count: 12, next: null }],
  ['null', null, { results: [], count: 10, next: null }],
  ['a page without count', { results: [ada, null] }, { results: [ada], count: 11, next: null }],
  [
    'a page with count only',
    { results: [ada], count: 30 },
    { results: [ada], count: 30, next: '?offset=11' },
  ],
  ['the last page with count only', { results: [ada], count: 11 }, { results: [ada], count: 11, next: null }],
  ['an empty page with count only', { results: [], count: 30 }, { results: [], count: 30, next: null }],
  ['a list under another name', { people: [ada] }, { results: [ada], count: 11, next: null }],
  ['a usual page', { results: [ada], count: 30, next: null }, { results: [ada], count: 30, next: null }],
])('reads %s as a page', (_, data, page) => {
  const response = parseListResponse({ ok: true, status: 200, data }, { name: 'people' }, 10)
  expect(response).toEqual({ ok: true, status: 200, data: { ...page, previous: null } })
})

it('returns an error if the service sends text instead of a list', () => {
  expect(parseListResponse({ ok: true, status: 200, data: '<html>' })).toMatchObject({
    ok: false,
    problem: 'UNKNOWN_ERROR',
  })
})
