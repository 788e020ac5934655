import { QueryClientProvider } from '@tanstack/react-query'
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { Logger } from '@/core/logging/logger'
import { ApiEnvironment, setApiEnvironment } from '@/core/platform/environment'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { ClickToCallMode, changeAppSettings } from '@/core/settings/stored-settings'
import { phoneActions } from '@/telephony/phone/phone-actions'
import type { CallTarget } from '@/ui/dialog/call-target'
import { closeAllModals, setModalState } from '@/ui/dialog/modal-state'
import { clearMockCalls, mockCalls } from './mock-calls'
import { NewCallModal } from './new-call-modal'

vi.mock(import('./dialpad/dtmf-tones'))

const LINE = { id: 1001, uuid: 'anna', number: '1001', name: 'Anna', type: 'ExtensionLine' }
const PATIENT = { contact: { id: 5, name: 'Sita Rai' }, contactNumber: { number: '+12025550147' } }

const startCall = vi.spyOn(phoneActions, 'startCall').mockResolvedValue(true)
const transport = getLegacyApiClient().getHttpTransport()
const post = vi.spyOn(transport, 'post')
const createToast = vi.spyOn(appToaster, 'create').mockReturnValue('')
const errorResponse = { ok: false, status: 503, data: null, problem: 'SERVER_ERROR' } as const

beforeEach(() => {
  vi.clearAllMocks()
  for (const level of ['warn', 'error'] as const)
    vi.spyOn(Logger.prototype, level).mockImplementation(() => {})
  post.mockResolvedValue({ ok: true, status: 204, data: null })
  vi.spyOn(transport, 'get').mockResolvedValue(errorResponse)
  getDefaultStore().set(userSessionDataAtom, {
    pbxId: 7,
    sessionUser: { id: 1 },
    currentUserExtension: LINE,
  })
  changeAppSettings('webPhone', { isEnabled: true })
})
afterEach(() => {
  act(clearMockCalls)
  closeAllModals()
  queryClient.clear()
  getDefaultStore().set(userSessionDataAtom, {})
})

async function open(callee?: CallTarget, overrideCallMode?: ClickToCallMode, onCallPlaced = () => {}) {
  render(
    <QueryClientProvider client={queryClient}>
      <NewCallModal />
    </QueryClientProvider>,
  )
  act(() =>
    setModalState('callModal', {
      open: true,
      onCallPlaced,
      ...(callee && { callee }),
      ...(overrideCallMode && { overrideCallMode }),
    }),
  )
  return screen.findByRole<HTMLInputElement>('combobox')
}
const callButton = () => screen.getByRole('button', { name: 'Start Call' })
const canCall = () => callButton().getAttribute('aria-disabled') === null

it.each([
  ['keeps the contact', '', PATIENT],
  ['drops the contact once another number is typed', '{Backspace}8', '+12025550148'],
])('calls the contact it was opened with, and %s', async (_case, keys, expected) => {
  const field = await open(PATIENT)
  expect(field.value).toBe('+1 (202) 555-0147')
  await userEvent.type(field, `${keys}{Enter}`)
  expect(startCall).toHaveBeenCalledExactlyOnceWith(expected, undefined)
})

it.each([
  ['was placed', '', true, 1],
  ['could not be started', '', false, 0],
  ['went to another number', '{Backspace}8', true, 0],
])('reports a call to the contact: it %s', async (_case, keys, isStarted, times) => {
  startCall.mockResolvedValueOnce(isStarted)
  const onCallPlaced = vi.fn()
  await userEvent.type(await open(PATIENT, undefined, onCallPlaced), `${keys}{Enter}`)
  expect(onCallPlaced).toHaveBeenCalledTimes(times)
})

it('calls a contact whose number includes an extension', async () => {
  const office = { ...PATIENT, contactNumber: { number: '(202) 555-0147 x12' } }
  const field = await open(office)
  expect(field.value).toBe('(202) 555-0147')
  await userEvent.type(field, '{Enter}')
  expect(startCall).toHaveBeenCalledExactlyOnceWith(office, undefined)
})

it.each(['x12', 'Ext. 12'])('calls a typed number without its extension "%s"', async extension => {
  await userEvent.type(await open(), `(202) 555-0147 ${extension}{Enter}`)
  expect(startCall).toHaveBeenCalledExactlyOnceWith('2025550147', undefined)
})

it('calls from the selected phone, and only numbers that this phone can call', async () => {
  const field = await open()
  expect(canCall()).toBe(false)
  for (const [text, isCallable] of [
    ['Room 12', false],
    ['202', true],
  ] as const) {
    await userEvent.clear(field)
    await userEvent.type(field, text)
    expect(canCall()).toBe(isCallable)
  }
  act(() => mockCalls({ a: {}, b: {} }))
  expect(canCall()).toBe(false)
  await userEvent.click(screen.getByRole('button', { name: 'Send to Web Phone' }))
  await userEvent.click(screen.getByRole('option', { name: 'Send to Desk Phone (Yealink)' }))
  expect(canCall()).toBe(false)
  await userEvent.type(field, '555014')
  expect(canCall()).toBe(true)
  for (const key of ['7', '#']) await userEvent.click(screen.getByRole('button', { name: key }))
  expect(startCall).not.toHaveBeenCalled()
  expect(post.mock.calls[0]?.[0]).toContain('/extensions/1001/click-to-call/')
})

it('calls an emergency number from the web phone, also during two calls and with the desk phone selected', async () => {
  act(() => mockCalls({ a: {}, b: {} }))
  await userEvent.type(await open(undefined, ClickToCallMode.CLICK_TO_CALL), '911{Enter}')
  expect(startCall).toHaveBeenCalledExactlyOnceWith('911', undefined)
})

it('asks the user to dial an emergency number on a telephone if the web phone is off', async () => {
  changeAppSettings('webPhone', { isEnabled: false })
  const field = await open()
  await userEvent.type(field, '911{Enter}')
  expect(screen.getByRole('dialog').textContent).toContain('Dial 911 directly on a telephone.')
  expect([canCall(), startCall.mock.calls.length, post.mock.calls.length]).toEqual([false, 0, 0])
  await userEvent.type(field, '5550147')
  expect(screen.getByRole('dialog').textContent).not.toContain('on a telephone')
  expect(canCall()).toBe(true)
})

it('calls from the desk phone of a user who has never selected a line', async () => {
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, pbxExtensions: [LINE, { ...LINE, id: 1002 }] })
  await userEvent.type(await open(), '2025550147{Enter}')
  expect(post.mock.calls[0]?.[0]).toContain('/extensions/1001/click-to-call/')
})

it('refers users without a line to the administrator, and shows the form if they have got one since', async () => {
  let respond = (_extensions: object[]) => {}
  vi.mocked(transport.get).mockReturnValue(
    new Promise(resolve => {
      respond = results => resolve({ ok: true, status: 200, data: { results } })
    }),
  )
  const pbx = JSON.parse('{"id":7,"name":"Bright Smile"}')
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7, pbx, pbxExtensions: [] })
  const form = open()
  await screen.findByText(/any line extensions assigned on this phone system Bright Smile\./)
  expect(screen.queryByRole('combobox')).toBeNull()
  await act(async () => respond([LINE]))
  expect(await form).toBeTruthy()
})

it('calls from the web phone during a call there, unless the user selects the desk phone', async () => {
  changeAppSettings('clickToCall', { clickToCallMode: ClickToCallMode.CLICK_TO_CALL })
  await userEvent.type(await open(), '2025550147')
  act(() => mockCalls({ patient: {} }))
  await userEvent.click(screen.getByRole('button', { name: 'Send to Web Phone' }))
  await userEvent.click(screen.getByRole('option', { name: 'Send to Desk Phone (Yealink)' }))
  await userEvent.click(callButton())
  expect([startCall.mock.calls.length, post.mock.calls.length]).toEqual([0, 1])
})

it('sends the desk phone a number in the national format of the country', async () => {
  setApiEnvironment(ApiEnvironment.PRODUCTION_UK)
  changeAppSettings('webPhone', { isEnabled: false })
  changeAppSettings('clickToCall', { shouldAutoAnswer: true })
  await userEvent.type(await open(undefined, ClickToCallMode.WEBPHONE), '020 7946 0958{Enter}')
  expect(post.mock.calls[0]?.[1]).toEqual({ phone_number: '+442079460958', auto_answer: true })
})

it('does not send the desk phone a number that is invalid in its country', async () => {
  setApiEnvironment(ApiEnvironment.PRODUCTION_UK)
  changeAppSettings('webPhone', { isEnabled: false })
  await userEvent.type(await open(), '(202) 555-0147{Enter}')
  await screen.findByRole('button', { name: 'Try Again' })
  expect(post).not.toHaveBeenCalled()
})

it.each([
  ['the open dialog offers to try again', 'stays', 0],
  ['a toast appears if the dialog was closed', 'leaves', 1],
  ['nothing appears after signing out', 'signs out', 0],
])('when the call from the desk phone fails, %s', async (_case, meanwhile, toasts) => {
  changeAppSettings('clickToCall', { clickToCallMode: ClickToCallMode.CLICK_TO_CALL })
  let rejectRequest = () => {}
  const response = new Promise<typeof errorResponse>(resolve => {
    rejectRequest = () => resolve(errorResponse)
  })
  post.mockReturnValue(response)
  const field = await open()
  await userEvent.type(field, '2025550147{Enter}')
  const dialog = screen.getByRole('dialog')
  expect(dialog.textContent).toContain('Attempting to establish call to (202) 555-0147...')
  if (meanwhile !== 'stays') await userEvent.keyboard('{Escape}')
  if (meanwhile === 'signs out') getDefaultStore().set(userSessionDataAtom, {})
  await act(async () => rejectRequest())
  expect(createToast).toHaveBeenCalledTimes(toasts)
  if (meanwhile !== 'stays') return
  await userEvent.click(screen.getByRole('button', { name: 'Try Again' }))
  const next = screen.getByRole<HTMLInputElement>('combobox')
  expect([next.value, document.activeElement]).toEqual(['', next])
})

it('shows an error instead of "No results found" when the search for a caller ID fails', async () => {
  const line = { id: 3, pbx_id: 7, name: 'Front desk', number: '+12025550101' }
  const page = { count: 1, next: null, previous: null, results: [line] }
  vi.mocked(transport.get).mockImplementation(async address =>
    /phone-numbers(?!.*search=)/.test(address)
      ? { ok: true, status: 200, data: page }
      : { ...errorResponse, status: 404 },
  )
  await open()
  act(() => changeAppSettings('webPhone', { enableCallerIdSelection: true }))
  const callerId = screen.getByRole('combobox', { name: 'From' })
  await userEvent.click(callerId)
  await screen.findByRole('option', { name: /^Front desk/ })
  await userEvent.type(callerId, 'lab')
  expect(screen.queryByText('No results found')).toBeNull()
  await screen.findByText(/^Something went wrong/)
})
