import { QueryClientProvider } from '@tanstack/react-query'
import { act, fireEvent, render } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { setOpenThreadId } from '../open-thread'
import { TextThreadView } from './text-thread-view'

const THREAD_KEY = ['messageThreads', 7, 5]

const transport = getLegacyApiClient().getHttpTransport()
const put = vi.spyOn(transport, 'put')
let visibility = vi.spyOn(document, 'visibilityState', 'get')
const hasFocus = vi.spyOn(document, 'hasFocus')

beforeEach(() => {
  vi.spyOn(transport, 'get').mockImplementation((async (path: string) => {
    const thread = { id: 5, name: 'Omar', unread_message_count: 1, latest_message: { id: 51 } }
    const isThread = path === '/message-threads/5/'
    return { ok: true, status: 200, data: isThread ? thread : { count: 1, results: [thread] } }
  }) as never)
  put.mockReset().mockResolvedValue({ ok: true, status: 200, data: null } as never)
  visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  hasFocus.mockReturnValue(true)
  setOpenThreadId(5)
})
afterEach(() => {
  vi.useRealTimers()
  visibility.mockRestore()
  setOpenThreadId(undefined)
  queryClient.clear()
})

function changeVisibility(next: DocumentVisibilityState) {
  visibility.mockReturnValue(next)
  fireEvent(document, new Event('visibilitychange'))
}

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds))

/** Opens a thread with an unread text. */
async function openThread() {
  vi.useFakeTimers()
  render(
    <QueryClientProvider client={queryClient}>
      <MemoryRouter>
        <TextThreadView pbxId={7} threadId={5} />
      </MemoryRouter>
    </QueryClientProvider>,
  )
  await wait(10)
}

it('marks a thread as read once the user looks at it, also if a request fails', async () => {
  await openThread()
  // The window is now visible beside another program, in which the user works.
  hasFocus.mockReturnValue(false)
  changeVisibility('visible')
  await wait(5_000)
  expect(put).not.toHaveBeenCalled()
  put.mockResolvedValueOnce({ ok: false, status: 503, data: null } as never)
  hasFocus.mockReturnValue(true)
  fireEvent.focus(window)
  await wait(10_000)
  expect(put.mock.calls.map(([path]) => path)).toEqual(Array(2).fill('/message-threads/5/mark-as-read/'))
})

it('does not mark a thread as read after the user has left it', async () => {
  await openThread()
  put.mockResolvedValue({ ok: false, status: 503, data: null } as never)
  changeVisibility('visible')
  await wait(1_500)
  changeVisibility('hidden')
  await wait(10_000)
  expect(put).toHaveBeenCalledOnce()
})

it('marks a thread as read at once when the user opens it, but not when they return for another thread', async () => {
  visibility.mockReturnValue('visible')
  await openThread()
  expect(put).toHaveBeenCalledOnce()

  hasFocus.mockReturnValue(false)
  fireEvent.blur(window)
  const latest_message = { id: 52 }
  act(() => {
    queryClient.setQueryData(THREAD_KEY, { id: 5, name: 'Omar', unread_message_count: 1, latest_message })
  })
  hasFocus.mockReturnValue(true)
  fireEvent.focus(window)
  await wait(900)
  act(() => setOpenThreadId(6))
  await wait(10_000)
  expect(put).toHaveBeenCalledOnce()
})
