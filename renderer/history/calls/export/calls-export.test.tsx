import { CalendarDateTime } from '@internationalized/date'
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import * as files from '@/core/page/save-file'
import { deployment } from '@/core/platform/deployment'
import type { CallsExportJob } from '@/core/service/calls'
import { getLegacyApiClient } from '@/core/session/service-client'
import type { CallFilter } from '../call-list-query'
import { callsExportStatusAtom } from './calls-export'
import { ExportCallsButton } from './export-button'

const transport = getLegacyApiClient().getHttpTransport()
const answer = (status: number, data: object) =>
  ({ ok: status === 200, status, data, problem: 'CLIENT_ERROR' }) as never
const start = vi.spyOn(transport, 'post')
const ask = vi.spyOn(transport, 'get')
const toast = vi.spyOn(appToaster, 'create')
const save = vi.spyOn(files, 'downloadBlob').mockImplementation(() => {})
const [domain = ''] = deployment.exportFileDomains
const done: CallsExportJob = {
  job_id: 'a1',
  status: 'completed',
  row_count: 999_999,
  download_url: `https://eu.${domain}/a1.csv?signature=x`,
  file_name: 'exports/7/calls.csv',
}
const range = { after: new CalendarDateTime(2026, 5, 1), before: new CalendarDateTime(2026, 5, 30, 23, 59) }

beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true })
  vi.stubGlobal('fetch', async () => new Response('rows'))
  start.mockResolvedValue(answer(200, { job_id: 'a1' }))
  ask.mockResolvedValue(answer(200, done))
  toast.mockReturnValue('').mockClear()
  save.mockClear()
})
afterEach(() => {
  getDefaultStore().set(callsExportStatusAtom, 'idle')
  vi.useRealTimers()
})

const draw = (filter: CallFilter = {}, shown = range) => (
  <ExportCallsButton pbxId={7} filter={filter} range={shown} />
)
const button = () => screen.getByRole('button', { name: 'Export CSV' })
const press = () => userEvent.setup({ advanceTimers: vi.advanceTimersByTime }).click(button())
const pass = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000))
const listToasts = () =>
  toast.mock.calls.map(([{ title, description }]) => [title, description].filter(Boolean).join(': '))

it('exports the calls that are shown, saves the file, and allows another export for a different range', async () => {
  const { rerender } = render(draw({ directions: ['inbound'], is_missed: true, voip_profile_ids: [1] }))
  await press()
  expect(start).toHaveBeenLastCalledWith(
    expect.stringContaining('/export/'),
    {
      filters: {
        startDate: new Date(2026, 4, 1).toISOString(),
        endDate: new Date(2026, 4, 30, 23, 59).toISOString(),
        pbxIds: [7],
        direction: 'inbound',
        answered: false,
      },
    },
    undefined,
  )
  expect(button().textContent).toBe('Preparing export...')
  await pass(2)
  expect(save).toHaveBeenCalledExactlyOnceWith(expect.anything(), 'calls.csv')
  expect(listToasts().at(-1)).toBe('CSV export started downloading')
  expect(button().textContent).toBe('Exported')
  expect(button().getAttribute('aria-disabled')).toBe('true')
  rerender(draw({}, { ...range, after: new CalendarDateTime(2026, 5, 2) }))
  expect(button().textContent).toBe('Export CSV')
})

it('allows another export if the range was changed during the first one', async () => {
  const { rerender } = render(draw())
  await press()
  rerender(draw({}, { ...range, after: new CalendarDateTime(2026, 5, 2) }))
  expect(button().textContent).toBe('Preparing export...')
  await pass(2)
  expect(save).toHaveBeenCalledTimes(1)
  expect(button().textContent).toBe('Export CSV')
})

it.each<[string, () => void, number, string]>([
  ['too many exports run', () => start.mockResolvedValue(answer(429, {})), 0, 'Too many exports running'],
  ['the range is rejected', () => start.mockResolvedValue(answer(400, {})), 0, 'Invalid export parameters.'],
  [
    'the service does not know the job',
    () => ask.mockResolvedValue(answer(404, {})),
    2,
    'Export job not found.',
  ],
  ['the job fails', () => ask.mockResolvedValue(answer(200, { ...done, status: 'failed' })), 2, ''],
  ['there is no file', () => ask.mockResolvedValue(answer(200, { ...done, download_url: null })), 2, ''],
  [
    'the file is on another domain',
    () => ask.mockResolvedValue(answer(200, { ...done, download_url: `https://evil-${domain}/a1.csv` })),
    2,
    '',
  ],
  [
    'the URL of the file is not encrypted',
    () => ask.mockResolvedValue(answer(200, { ...done, download_url: `http://${domain}/a1.csv` })),
    2,
    '',
  ],
  [
    'the storage rejects the download',
    () => vi.stubGlobal('fetch', async () => new Response('over', { status: 403 })),
    2,
    '',
  ],
  [
    'the service is unavailable for long',
    () => ask.mockResolvedValue(answer(503, {})),
    70,
    'Failed to check export',
  ],
  [
    'the job never ends',
    () => ask.mockResolvedValue(answer(200, { ...done, status: 'compressing' })),
    906,
    'Failed to check export',
  ],
])('shows one error when %s, and allows another attempt', async (_case, happen, seconds, reason) => {
  happen()
  render(draw())
  await press()
  await pass(seconds)
  const errors = listToasts().filter(text => text.startsWith('Export failed'))
  expect(errors).toEqual([expect.stringContaining(reason)])
  expect(save).not.toHaveBeenCalled()
  expect(button().getAttribute('aria-disabled')).toBeNull()
})

it('continues after a short outage, and reports a truncated file', async () => {
  ask.mockResolvedValueOnce(answer(503, {})).mockResolvedValue(answer(200, { ...done, row_count: 1_000_000 }))
  render(draw())
  await press()
  await pass(4)
  expect(listToasts().at(-1)).toBe('Export complete (results truncated to 1M rows)')
  expect(save).toHaveBeenCalledTimes(1)
})

it('keeps the page open if the storage does not allow scripts to read the file', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  const follow = vi.spyOn(HTMLAnchorElement.prototype, 'click')
  render(draw())
  await press()
  await pass(2)
  expect(document.querySelector('iframe')?.src).toBe(done.download_url)
  expect(follow).not.toHaveBeenCalled()
  await pass(60)
  expect(document.querySelector('iframe')).toBeNull()
})

it('lists the filters that the export does not support', async () => {
  const filter = { directions: ['inbound', 'outbound'], search: 'a', statuses: ['busy'] }
  render(draw(filter))
  expect(button().getAttribute('aria-disabled')).toBe('true')
  await userEvent.setup({ advanceTimers: vi.advanceTimersByTime }).hover(button())
  expect((await screen.findByRole('tooltip')).textContent).toBe(
    "CSV export doesn't support these filters: Direction, Search, Status",
  )
})
