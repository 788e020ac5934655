import { expect, it } from 'vitest'
import { fetchAllPages } from './call-center-agent-api'

const createResponse = (data: unknown) => ({ ok: true as const, status: 200, data: data as never })
const range = (length: number, from = 0) => Array.from({ length }, (_, index) => from + index)

it('reads a list page by page, and rejects if one page fails', async () => {
  const requests: unknown[] = []
  const read = (failingOffset?: number) =>
    fetchAllPages<number>(async ({ offset = 0, limit = 0 }) => {
      requests.push(offset)
      if (offset === failingOffset) return { ok: false, status: 500, data: null, problem: 'SERVER_ERROR' }
      return createResponse({
        items: range(Math.min(limit, 250 - offset), offset),
        total: 250,
        limit,
        offset,
      })
    })
  expect(await read()).toEqual(range(250))
  expect(requests).toEqual([0, 100, 200])
  await expect(read(200)).rejects.toMatchObject({ status: 500 })
})

it('continues if a page contains no offset, and stops if the offset does not increase', async () => {
  const fetchPageWithoutOffset = async ({ offset = 0 }) =>
    createResponse({ items: range(100, offset), total: 200 })
  expect(await fetchAllPages<number>(fetchPageWithoutOffset)).toEqual(range(200))
  expect(await fetchAllPages<number>(async () => createResponse({ items: range(100) }))).toHaveLength(100)
  const stuckPage = { items: range(100), total: 1_000, limit: 0, offset: -100 }
  expect(await fetchAllPages<number>(async () => createResponse(stuckPage))).toHaveLength(100)
})

it('accepts null as an empty list, and rejects a body without a list', async () => {
  expect(await fetchAllPages(async () => createResponse({ items: null, total: 0 }))).toEqual([])
  for (const body of [null, '<html>', { total: 0 }]) {
    await expect(fetchAllPages(async () => createResponse(body))).rejects.toMatchObject({
      problem: 'UNKNOWN_ERROR',
    })
  }
})
