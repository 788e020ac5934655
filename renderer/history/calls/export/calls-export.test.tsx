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
import type { CallListParams } from '../call-list-query'
import { callsExportStatusAtom } from './calls-export'
import { ExportCallsButton } from './export-button'

const transport = getLegacyApiClient().getHttpTransport()
const createResponse = (status: number, data: object) =>
  ({ ok: status === 200, status, data, problem: 'CLIENT_ERROR' }) as never
const startExport = vi.spyOn(transport, 'post')
const fetchStatus = vi.spyOn(transport, 'get')
const createToast = vi.spyOn(appToaster, 'create')
const saveFile = vi.spyOn(files, 'downloadBlob').mockImplementation(() => {})
const [domain = ''] = deployment.exportFileDomains
const completedJob: CallsExportJob = {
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
  startExport.mockResolvedValue(createResponse(200, { job_id: 'a1' }))
  fetchStatus.mockResolvedValue(createResponse(200, completedJob))
  createToast.mockReturnValue('').mockClear()
  saveFile.mockClear()
})
afterEach(() => {
  getDefaultStore().set(callsExportStatusAtom, 'idle')
  vi.useRealTimers()
})

const createButton = (filter: CallListParams = {}, shownRange = range) => (
  <ExportCallsButton pbxId={7} filter={filter} range={shownRange} />
)
const getButton = () => screen.getByRole('button', { name: 'Export CSV' })
const clickButton = () => userEvent.setup({ advanceTimers: vi.advanceTimersByTime }).click(getButton())
const advanceTime = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000))
const listToasts = () =>
  createToast.mock.calls.map(([{ title, description }]) => [title, description].filter(Boolean).join(': '))

it('exports the calls that are shown, saves the file, and allows another export for a different filter', async () => {
  const { rerender } = render(createButton({ directions: ['inbound'], is_missed: true }))
  await clickButton()
  expect(startExport).toHaveBeenLastCalledWith(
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
  expect(getButton().textContent).toBe('Preparing export...')
  await advanceTime(2)
  expect(saveFile).toHaveBeenCalledExactlyOnceWith(expect.anything(), 'calls.csv')
  expect(listToasts().at(-1)).toBe('CSV export started downloading')
  expect(getButton().textContent).toBe('Exported')
  expect(getButton().getAttribute('aria-disabled')).toBe('true')
  rerender(createButton({ directions: ['outbound'], is_missed: true }))
  expect(getButton().textContent).toBe('Export CSV')
  expect(getButton().getAttribute('aria-disabled')).toBeNull()
})

it('allows another export if the range was changed during the first one', async () => {
  const { rerender } = render(createButton())
  await clickButton()
  rerender(createButton({}, { ...range, after: new CalendarDateTime(2026, 5, 2) }))
  expect(getButton().textContent).toBe('Preparing export...')
  await advanceTime(2)
  expect(saveFile).toHaveBeenCalledTimes(1)
  expect(getButton().textContent).toBe('Export CSV')
})

it.each<[string, () => void, number, string]>([
  [
    'too many exports run',
    () => startExport.mockResolvedValue(createResponse(429, {})),
    0,
    'Too many exports running',
  ],
  [
    'the range is rejected',
    () => startExport.mockResolvedValue(createResponse(400, {})),
    0,
    'Invalid export parameters.',
  ],
  [
    'the service does not know the job',
    () => fetchStatus.mockResolvedValue(createResponse(404, {})),
    2,
    'Export job not found.',
  ],
  [
    'the job fails',
    () => fetchStatus.mockResolvedValue(createResponse(200, { ...completedJob, status: 'failed' })),
    2,
    '',
  ],
  [
    'there is no file',
    () => fetchStatus.mockResolvedValue(createResponse(200, { ...completedJob, download_url: null })),
    2,
    '',
  ],
  [
    'the file is on another domain',
    () =>
      fetchStatus.mockResolvedValue(
        createResponse(200, { ...completedJob, download_url: `https://evil-${domain}/a1.csv` }),
      ),
    2,
    '',
  ],
  [
    'the URL of the file is not encrypted',
    () =>
      fetchStatus.mockResolvedValue(
        createResponse(200, { ...completedJob, download_url: `http://${domain}/a1.csv` }),
      ),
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
    () => fetchStatus.mockResolvedValue(createResponse(503, {})),
    70,
    'Failed to check export',
  ],
  [
    'the job never ends',
    () => fetchStatus.mockResolvedValue(createResponse(200, { ...completedJob, status: 'compressing' })),
    906,
    'Failed to check export',
  ],
])('shows one error when %s, and allows another attempt', async (_case, mockFailure, seconds, reason) => {
  mockFailure()
  render(createButton())
  await clickButton()
  await advanceTime(seconds)
  const errors = listToasts().filter(text => text.startsWith('Export failed'))
  expect(errors).toEqual([expect.stringContaining(reason)])
  expect(saveFile).not.toHaveBeenCalled()
  expect(getButton().getAttribute('aria-disabled')).toBeNull()
})

it('continues after a short outage, and reports a truncated file', async () => {
  fetchStatus
    .mockResolvedValueOnce(createResponse(503, {}))
    .mockResolvedValue(createResponse(200, { ...completedJob, row_count: 1_000_000 }))
  render(createButton())
  await clickButton()
  await advanceTime(4)
  expect(listToasts().at(-1)).toBe('Export complete (results truncated to 1M rows)')
  expect(saveFile).toHaveBeenCalledTimes(1)
})

it('keeps the page open if the storage does not allow scripts to read the file', async () => {
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  const clickLink = vi.spyOn(HTMLAnchorElement.prototype, 'click')
  render(createButton())
  await clickButton()
  await advanceTime(2)
  expect(document.querySelector('iframe')?.src).toBe(completedJob.download_url)
  expect(clickLink).not.toHaveBeenCalled()
  await advanceTime(60)
  expect(document.querySelector('iframe')).toBeNull()
})

it('lists the filters that the export does not support', async () => {
  const filter = { directions: ['inbound', 'outbound'], search: 'a', voip_profile_ids: [1] }
  render(createButton(filter))
  expect(getButton().getAttribute('aria-disabled')).toBe('true')
  await userEvent.setup({ advanceTimers: vi.advanceTimersByTime }).hover(getButton())
  expect((await screen.findByRole('tooltip')).textContent).toBe(
    "CSV export doesn't support these filters: Direction, Search, AI Agent",
  )
})
