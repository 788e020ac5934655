import { expect, it } from 'vitest'
import { fetchAllPages } from './call-center-agent-api'

const answer = (data: unknown) => ({ ok: true as const, status: 200, data: data as never })
const range = (length: number, from = 0) => Array.from({ length }, (_, index) => from + index)

it('reads a list page by page, and rejects if one page fails', async () => {
  const asked: unknown[] = []
  const read = (failingOffset?: number) =>
    fetchAllPages<number>(async ({ offset = 0, limit = 0 }) => {
      asked.push(offset)
      if (offset === failingOffset) return { ok: false, status: 500, data: null, problem: 'SERVER_ERROR' }
      return answer({ items: range(Math.min(limit, 250 - offset), offset), total: 250, limit, offset })
    })
  expect(await read()).toEqual(range(250))
  expect(asked).toEqual([0, 100, 200])
  await expect(read(200)).rejects.toMatchObject({ status: 500 })
})

it('continues if a page contains no offset, and stops if the offset does not increase', async () => {
  const tellNothing = async ({ offset = 0 }) => answer({ items: range(100, offset), total: 200 })
  expect(await fetchAllPages<number>(tellNothing)).toEqual(range(200))
  expect(await fetchAllPages<number>(async () => answer({ items: range(100) }))).toHaveLength(100)
  const stuck = { items: range(100), total: 1_000, limit: 0, offset: -100 }
  expect(await fetchAllPages<number>(async () => answer(stuck))).toHaveLength(100)
})

it('accepts null as an empty list, and rejects a body without a list', async () => {
  expect(await fetchAllPages(async () => answer({ items: null, total: 0 }))).toEqual([])
  for (const body of [null, '<html>', { total: 0 }]) {
    await expect(fetchAllPages(async () => answer(body))).rejects.toMatchObject({ problem: 'UNKNOWN_ERROR' })
  }
})
