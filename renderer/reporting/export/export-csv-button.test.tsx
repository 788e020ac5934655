/*
 * Renders the export button, presses it and checks the saved file, the button's text and the error
 * messages. Saving and toasts are replaced by spies, which both tests share, so they are cleared
 * before each one. Time is faked to fix the file name and to skip the wait for the button's text
 * to change back.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import * as files from '@/core/page/save-file'
import type { CsvTable } from './csv-file'
import { ExportCsvButton } from './export-csv-button'

const toast = vi.spyOn(appToaster, 'create')
const save = vi.spyOn(files, 'downloadBlob').mockImplementation(() => {})

beforeEach(() => {
  // The date is in local time, like the file name, so the result doesn't depend on the machine's
  // time zone. Month 2 is March. `shouldAdvanceTime` keeps the fake clock running along with the
  // real one.
  vi.useFakeTimers({ shouldAdvanceTime: true, now: new Date(2025, 2, 3, 9, 5, 7) })
  toast.mockReturnValue('').mockClear()
  save.mockClear()
})
afterEach(() => vi.useRealTimers())

const table = (rows: CsvTable['rows']): CsvTable => ({ name: 'calls', headers: ['Name', 'Calls'], rows })
const button = () => screen.getByRole('button', { name: 'Export CSV' })
/**
 * User events wait on timers between steps, so they need a way to advance the fake clock.
 */
const press = () => userEvent.setup({ advanceTimers: vi.advanceTimersByTime }).click(button())
const readBytes = async () => new Uint8Array((await save.mock.calls[0]?.[0].arrayBuffer()) ?? [])

it('saves a file that spreadsheets read correctly, with the current time in its name', async () => {
  // The amounts are negative numbers, which must stay without the apostrophe that the text `-1+A1`
  // gets. The phone number also starts like a formula but is exempt.
  const names = ['=1+1', ' @sum', '+1 (212) 555-0110', '-1+A1', 'Room 1, "left"', 'two\nlines', 'Zoë', '']
  render(<ExportCsvButton getTable={() => table(names.map((name, index) => [name, -index]))} />)
  await press()
  expect(save.mock.calls[0]?.[1]).toBe('calls_2025-03-03_09-05-07.csv')
  const bytes = await readBytes()
  // The byte order mark is checked in the raw bytes, because `TextDecoder` drops it from the text.
  expect([...bytes.slice(0, 3)]).toEqual([0xef, 0xbb, 0xbf])
  expect(new TextDecoder().decode(bytes)).toBe(
    `Name,Calls\n'=1+1,0\n' @sum,-1\n+1 (212) 555-0110,-2\n'-1+A1,-3\n"Room 1, ""left""",-4\n"two\nlines",-5\nZoë,-6\n,-7`,
  )
})

it('shows "Exported" for five seconds, but not after a failure', async () => {
  const { rerender } = render(<ExportCsvButton getTable={() => table([['Anna', 1]])} />)
  await press()
  expect(button().textContent).toBe('Exported')
  // Pressing again while the button says "Exported" must not save a second file.
  await press()
  expect(save).toHaveBeenCalledTimes(1)
  await act(() => vi.advanceTimersByTimeAsync(5000))
  expect(button().textContent).toBe('Export CSV')

  // One row above the limit.
  const many = Array.from({ length: 100_001 }, () => ['', 1])
  // The cell alone has exactly the maximum size, and the header and the second cell push the file
  // 13 bytes over it. The message still rounds to 50.0MB.
  const large = [['x'.repeat(50 * 1024 * 1024), 1]]
  for (const [rows, reason] of [
    [many, 'Dataset too large (100,001 rows). Maximum allowed is 100,000 rows.'],
    [large, 'File size too large (50.0MB). Maximum allowed is 50MB.'],
  ] as const) {
    rerender(<ExportCsvButton getTable={() => table(rows)} />)
    await press()
    expect(toast.mock.calls.at(-1)?.[0]).toMatchObject({ title: 'CSV export failed', description: reason })
    expect(button().textContent).toBe('Export CSV')
  }
  // Still the one file from the start, as both limits are checked before anything is saved.
  expect(save).toHaveBeenCalledTimes(1)
})
