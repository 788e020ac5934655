import { afterEach, expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { fetchChangelogForViewing, fetchChangelogHistory } from './changelog'
import { mockShell } from './mock-shell'

afterEach(() => void vi.unstubAllGlobals())

it('returns the release notes from the shell, or null in a browser and after an error', async () => {
  const warn = vi.spyOn(Logger.prototype, 'warn').mockImplementation(() => {})
  const fetchBoth = () => Promise.all([fetchChangelogHistory(), fetchChangelogForViewing()])
  expect([await fetchBoth(), warn.mock.calls]).toEqual([[null, null], []])
  const history = { releases: [{ version: '1.1.4', published_at: '2026-01-01', body: '# News' }] }
  mockShell({ responses: { 'changelog:fetch-history': history } })
  expect(await fetchBoth()).toEqual([history, null])
  expect(warn.mock.calls).toEqual([['Failed to fetch changelog for viewing', { errorName: 'Error' }]])
})
