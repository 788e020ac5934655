/*
 * Tests the whole viewer with its toolbar, keyboard shortcuts and printing, while fetching and
 * opening PDFs is mocked. `mockFile` decides whether a file opens and how many pages it has, and
 * must be called before the viewer is rendered. `renderViewer` then returns a function that
 * changes the properties of the same viewer, which shows what survives a new address.
 */
import { act, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { getScreenReaderAnnouncement } from '@/core/announcements/announcer'
import { appToaster } from '@/core/announcements/toasts'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { fetchPdfFile, openPdf } from './pdf-document'
import PdfViewerContent from './viewer'

vi.mock('./pdf-document', () => ({ fetchPdfFile: vi.fn(), openPdf: vi.fn() }))

const STORAGE = 'https://files.example'

/** Mocks the files: each has this many pages, or can't be opened if the number is `undefined`. */
function mockFile(pageCount: number | undefined) {
  // Returned to the test, so that it can check which page was rendered and how.
  const renderPage = vi.fn(async () => document.createElement('canvas'))
  vi.mocked(fetchPdfFile).mockImplementation(async () => new Blob(['%PDF-1.7']))
  // Only the opening fails, not the fetch, so a broken file can still be downloaded.
  vi.mocked(openPdf).mockImplementation(async file => {
    if (!pageCount) throw new Error('unreadable')
    return { file, pageCount, renderPage }
  })
  return renderPage
}

async function renderViewer(properties: Partial<Parameters<typeof PdfViewerContent>[0]> = {}) {
  // The changes apply to one render only, on top of the initial properties, so callbacks needn't
  // be passed again.
  const createViewer = (changes = {}) => (
    <PdfViewerContent file={`${STORAGE}/1.tif?a`} filename="1.tif" {...properties} {...changes} />
  )
  // The asynchronous `act` lets the mocked fetch and opening finish before the test goes on.
  const { rerender } = await act(async () => render(createViewer()))
  return async (changes: typeof properties) => act(async () => rerender(createViewer(changes)))
}

const press = (name: string) => userEvent.click(screen.getByRole('button', { name }))

// Clears the recorded calls too, because a later test compares the complete list of fetched
// addresses.
afterEach(() => void vi.mocked(fetchPdfFile).mockReset())

it('turns the pages, reports them to the caller, and announces them', async () => {
  const renderPage = mockFile(5)
  const [onFaxPdfLoaded, onPageChange] = [vi.fn(), vi.fn()]
  // Page 9 doesn't exist, so the viewer limits it to page 5.
  const rerenderViewer = await renderViewer({ onFaxPdfLoaded, onPageChange, pageNumber: 9 })
  expect(onFaxPdfLoaded).toHaveBeenCalledExactlyOnceWith(5)
  expect(screen.getByRole('img', { name: 'Page 5 of 5' })).toBeDefined()
  expect(getScreenReaderAnnouncement('polite')).toBeUndefined()

  const next = screen.getByRole('button', { name: 'Next page' })
  expect(next.getAttribute('aria-disabled')).toBe('true')
  // The button is only marked as disabled and still gets the click, which must not change the
  // page.
  await userEvent.click(next)
  await press('Previous page')
  await press('First page')
  fireEvent.keyDown(document.body, { key: 'ArrowLeft' })
  fireEvent.keyDown(document.body, { key: 'ArrowRight' })
  await press('Last page')
  await rerenderViewer({ pageNumber: 0 })
  // Starts at 5, then goes back to 4 and to the first page. The left arrow does nothing on page 1,
  // the right one leads to 2, and the last button to 5. The requested page 0 becomes 1. The
  // ignored click and key are missing from the list.
  expect(onPageChange.mock.calls.flat()).toEqual([5, 4, 1, 2, 5, 1])
  expect(getScreenReaderAnnouncement('polite')?.message).toMatch(/^Page \d of 5$/)

  // The width is `undefined` because elements have no size in the test environment.
  await press('Rotate')
  expect(renderPage).toHaveBeenLastCalledWith(1, { width: undefined, rotation: 90 }, expect.anything())
})

it('keeps the file if only the signature in its address changes, and opens it by a blob address', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  mockFile(5)
  const rerenderViewer = await renderViewer()
  // Leaves the first page, so that a reloaded file would be noticed by its page number.
  await press('Next page')
  await rerenderViewer({ file: `${STORAGE}/1.tif?b` })
  expect(screen.getByText('Page 2 of 5')).toBeDefined()
  await press('Open in New Tab')
  expect(open.mock.calls[0]?.[0]).toMatch(/^blob:/)

  await rerenderViewer({ file: `${STORAGE}/2.tif?b` })
  expect(screen.getByText('Page 1 of 5')).toBeDefined()
  // The address with `1.tif?b` is missing, because the file was already open when its signature
  // changed.
  expect(vi.mocked(fetchPdfFile).mock.calls.map(([address]) => address)).toEqual([
    `${STORAGE}/1.tif?a`,
    `${STORAGE}/2.tif?b`,
  ])
})

it('only offers to download a file that it cannot open, and tries again with the next address', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  mockFile(undefined)
  const rerenderViewer = await renderViewer()
  expect(screen.getByRole('alert').textContent).toBe('Unable to load this file')
  const save = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockReturnValue()
  // The other buttons need an open document.
  expect(screen.getAllByRole('button')).toHaveLength(1)
  await press('Download')
  // The extension follows the content, which is a PDF despite the name `1.tif`.
  await vi.waitFor(() => expect(save.mock.contexts[0]).toMatchObject({ download: '1.pdf' }))
  // `fireEvent` returns `false` if the default was prevented. The browser's own print dialog must
  // stay closed even if there is no file to print.
  expect(fireEvent.keyDown(document.body, { key: 'p', ctrlKey: true })).toBe(false)
  await vi.waitFor(() =>
    expect(appToaster.getVisibleToasts()).toMatchObject([{ title: 'Failed to print file.' }]),
  )
  expect(document.querySelector('iframe')).toBeNull()

  mockFile(1)
  // The same change of signature that an open file ignores loads the file again after a failure.
  await rerenderViewer({ file: `${STORAGE}/1.tif?b` })
  expect(screen.getAllByRole('button').map(button => button.textContent || button.ariaLabel)).toEqual([
    'Print',
    'Download',
    'Open in New Tab',
    'Rotate',
  ])
})

it('prints only the file that was opened last, and leaves other shortcuts with P to the browser', async () => {
  mockFile(1)
  await renderViewer()
  const press = (keys: KeyboardEventInit) =>
    fireEvent.keyDown(document.body, { key: 'p', ctrlKey: true, ...keys })
  const preview = await act(async () =>
    render(<PdfViewerContent file={`${STORAGE}/preview.pdf`} filename="preview.pdf" />),
  )
  const listFrames = () => document.querySelectorAll('iframe')
  // `true` means that the viewer left the key to the browser.
  expect([press({ shiftKey: true }), press({ altKey: true, shiftKey: true })]).toEqual([true, true])
  expect(press({})).toBe(false)
  await vi.waitFor(() => expect(listFrames()).toHaveLength(1))
  preview.unmount()
  // The frame disappears with the preview, which proves that the preview had printed and not the
  // viewer below it.
  expect(listFrames()).toHaveLength(0)
  // With the preview gone, the shortcut belongs to the first viewer again.
  expect(press({})).toBe(false)
  await vi.waitFor(() => expect(listFrames()).toHaveLength(1))
})

it('hides the download button from users with a read-only role', async () => {
  const roles = [{ name: 'user', type: 'Portal Limited' }]
  const userRoles = { roles, is_superuser: false, is_staff: false }
  // The viewer is rendered without a provider, so it reads the session from the default store.
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, userRoles })
  mockFile(1)
  await renderViewer()
  expect(screen.queryByRole('button', { name: 'Download' })).toBeNull()
  expect(screen.getByRole('button', { name: 'Print' })).toBeDefined()
})
