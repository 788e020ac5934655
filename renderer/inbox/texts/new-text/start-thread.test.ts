/*
 * Runs `sendNewText` with a replaced HTTP transport and checks what happens to the thread, the
 * toasts and the form when sending fails. `mockService` returns the list of messages that the
 * service reports, which a test can fill between two attempts. Each test uses a thread id of its
 * own, since the key for `createRecordOnce` contains it.
 */
import { renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import type { ApiResponse } from '@/core/http/api-response'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { closeAllModals, setModalState, useModalState } from '@/ui/dialog/modal-state'
import { sendNewText } from './start-thread'

const NUMBER = '2025550188'
const draft = { groupId: 1, recipient: '(202) 555-0188', body: 'Are you coming?' }

const succeed = (data: unknown) => ({ ok: true, status: 200, data }) as const
/**
 * Equals `draft` in the way `fetchMatchingSentMessages` compares them: outbound, from user 3 and
 * with the same body. The file name differs from `tooth 1.png`, since only the presence of a file
 * counts.
 */
const LATE_MESSAGE = {
  id: 5,
  body: draft.body,
  files: [{ name: 'tooth_1.png' }],
  direction: 'outbound',
  sender_user_id: 3,
  created_at: new Date().toISOString(),
}

/** Mocks a service that creates an empty thread, and responds to the next text in the given way. */
function mockService(threadId: number, response: ApiResponse<unknown>) {
  // Read again by each `get`, so messages that a test adds later are found.
  const messages: object[] = []
  const post = vi.fn(async (path: string) =>
    path === '/messages/' ? response : succeed({ id: threadId, external_phone_number: NUMBER }),
  )
  const remove = vi.fn(async () => succeed(null))
  const get = async () => succeed({ count: messages.length, next: null, previous: null, results: messages })
  // These are assigned rather than spied on, so each test has to put its own in place.
  Object.assign(getLegacyApiClient().getHttpTransport(), { post, delete: remove, get })
  return {
    messages,
    remove,
    countPostedTexts: () => post.mock.calls.filter(([path]) => path === '/messages/').length,
  }
}

// Some tokens contain the id of the user as text.
beforeEach(() => getDefaultStore().set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: '3' } }))
afterEach(() => {
  getDefaultStore().set(userSessionDataAtom, {})
  closeAllModals()
  vi.restoreAllMocks()
})

it('finds a picture that the service sends after the request has timed out, and keeps its thread', async () => {
  vi.spyOn(appToaster, 'create').mockReturnValue('')
  const timeout = { ok: false, status: 0, data: null, problem: 'TIMEOUT_ERROR' } as const
  const { messages, remove, countPostedTexts } = mockService(31, timeout)
  const onSent = vi.fn()
  const file = new File(['x'], 'tooth 1.png')
  // `Date` stays real, since the creation time of the message is compared with that of the
  // attempt.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  // Not awaited here, since it may depend on timers that only the next line runs.
  const firstAttempt = sendNewText(7, { ...draft, file, onSent }, NUMBER)
  await vi.runAllTimersAsync()
  await firstAttempt
  vi.useRealTimers()
  expect(onSent).not.toHaveBeenCalled()
  // The text turns up between the attempts, so the second one finds it and posts nothing. The
  // count stays at 1.
  messages.push(LATE_MESSAGE)
  await sendNewText(7, { ...draft, file, onSent }, NUMBER)
  expect(onSent).toHaveBeenCalledOnce()
  expect(countPostedTexts()).toBe(1)
  expect(remove).not.toHaveBeenCalled()
})

it('deletes the empty thread of a text that the service has rejected, and shows the reason', async () => {
  const createToast = vi.spyOn(appToaster, 'create').mockReturnValue('')
  const data = { message: 'The patient has opted out.' }
  // A status of 400 counts as a rejection and the list of messages is empty, so the thread is
  // deleted.
  const { remove } = mockService(32, { ok: false, status: 400, data, problem: 'CLIENT_ERROR' })
  await sendNewText(7, draft, NUMBER)
  expect(remove).toHaveBeenCalledOnce()
  expect(createToast).toHaveBeenCalledWith(expect.objectContaining({ description: data.message }))
})

it('opens the forms of several failed texts one after the other', async () => {
  const createToast = vi.spyOn(appToaster, 'create').mockReturnValue('')
  mockService(33, { ok: false, status: 400, data: null, problem: 'CLIENT_ERROR' })
  const getForm = () => renderHook(() => useModalState('messagingModal')).result.current
  // An open modal keeps the forms from opening by themselves, so each failure shows a toast with a
  // button instead.
  setModalState('feedbackModal', { open: true })
  const bodies = ['For Omar', 'For Nora']
  for (const body of bodies) void sendNewText(7, { ...draft, body }, NUMBER)
  await vi.waitFor(() => expect(createToast).toHaveBeenCalledTimes(2))
  for (const [toast] of createToast.mock.calls) toast.action?.onClick()
  // Lets both retries start to wait for the open modal before it closes.
  await new Promise(resolve => setTimeout(resolve))
  setModalState('feedbackModal', { open: false })
  for (const body of bodies) {
    await vi.waitFor(() => expect(getForm()).toMatchObject({ open: true, draft: { body } }))
    // Closing the first form lets the second one open.
    setModalState('messagingModal', { open: false })
  }
})
