import { expect, it } from 'vitest'
import type { Extension } from '@/core/service/extensions'
import { getLegacyApiClient } from '@/core/session/service-client'
import { setLinesActive } from './activate-lines'

const line = (id: number, is_active: boolean): Extension => ({
  id,
  uuid: '',
  number: String(id),
  name: '',
  type: 'ExtensionLine',
  is_active,
})

it('changes five lines at a time, and continues after a failure', async () => {
  const requestedPaths: string[] = []
  let pendingCount = 0
  let maxPendingCount = 0
  Object.assign(getLegacyApiClient().getHttpTransport(), {
    post: async (path: string) => {
      requestedPaths.push(path)
      maxPendingCount = Math.max(maxPendingCount, ++pendingCount)
      await Promise.resolve()
      pendingCount--
      return path.includes('/7/') ? { ok: false, status: 409, data: null } : { ok: true, status: 200 }
    },
  })
  const lines = Array.from({ length: 14 }, (_, index) => line(index, index < 12))
  expect(await setLinesActive(3, lines, false)).toEqual({ succeeded: 11, failed: 1 })
  expect(requestedPaths).toHaveLength(12)
  expect(maxPendingCount).toBe(5)
  expect(await setLinesActive(3, lines.slice(0, 12), true)).toEqual({ succeeded: 0, failed: 0 })
})
