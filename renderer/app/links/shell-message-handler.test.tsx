/*
 * Mounts `ShellMessageHandler` with a mocked shell and checks both directions: what messages from
 * the shell do to the page, and what the page sends back, as recorded in `shell.sent`. The
 * catch-all route keeps the handler mounted at whatever address it navigates to. The launch link
 * is remembered in a module variable, not in the component, so the test for it must be the first
 * in this file that mounts the handler.
 */
import { act, render } from '@testing-library/react'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { mockShell } from '@/core/desktop/mock-shell'
import { ShellMessageHandler } from './shell-message-handler'

async function openPage() {
  const router = createMemoryRouter([{ path: '*', element: <ShellMessageHandler /> }], {
    initialEntries: ['/calls'],
  })
  const page = render(<RouterProvider router={router} />)
  // Lets settled promises run their callbacks, so that a launch link has been opened before a test
  // reads the path.
  await act(async () => {})
  return { ...page, getPath: () => router.state.location.pathname + router.state.location.search }
}

const enabledMenus = (enableAuthedMenuItems: boolean) => [
  'update-menus-after-auth',
  { enableAuthedMenuItems },
]

afterEach(() => void vi.unstubAllGlobals())

it('opens the link that launched the app once, and then each new link', async () => {
  const shell = mockShell({ responses: { 'deep-link:take-launch-url': 'vantri://voicemails' } })
  const first = await openPage()
  expect(first.getPath()).toBe('/voicemails')
  first.unmount()
  // The second mount reuses the promise of the first one, whose link already counts as opened, so
  // the path stays at `/calls`.
  const { getPath } = await openPage()
  expect(getPath()).toBe('/calls')
  for (const [notice, value, address] of [
    ['deep-link', 'tel:+15551234567', '/web-phone?number=%2B15551234567'],
    ['open-settings', undefined, '/settings'],
    ['open-messages', { threadId: 42 }, '/messaging?threadId=42'],
    ['open-messages', undefined, '/messaging'],
  ] as const) {
    // Navigating updates React state, so the message is sent inside `act` and the new path can be
    // read right after it.
    await act(async () => shell.sendToPage(notice, value))
    expect(getPath()).toBe(address)
  }
})

it('sends the settings that the shell requests, and enables its menus while a user is signed in', async () => {
  // The clock must be fake before the page mounts, so that timers started by mounting can be run
  // by advancing it.
  vi.useFakeTimers()
  const shell = mockShell()
  localStorage.setItem('callPop', '{}')
  localStorage.setItem('popupSettings', '{"textPrivacy":false}')
  localStorage.setItem('experiments', '{"globalPhoneCapture":{}}')
  const { unmount } = await openPage()
  vi.advanceTimersByTime(300)
  vi.useRealTimers()
  shell.sendToPage('global-copy-number-hotkey')
  // No size is stored yet, so this request gets no answer. The same request after the next message
  // returns the stored 320 by 240, which is why the list below holds only one reply.
  shell.sendToPage('change-popup-dimensions')
  shell.sendToPage('set-popup-dimensions-in-localstorage', { width: 320, height: 240 })
  shell.sendToPage('change-popup-dimensions')
  expect(shell.sent).toEqual([
    ['global-copy-number-hotkey', '{"globalPhoneCapture":{}}'],
    enabledMenus(true),
    // The page reads its settings in the same way: a missing field means off.
    ['popup-settings', '{"callPopEnabled":false,"leanPopup":false}'],
    ['change-popup-dimensions', { width: 320, height: 240 }],
  ])
  // Storing the size must merge it into `popupSettings`. Replacing the record would lose the
  // user's `textPrivacy`.
  expect(JSON.parse(localStorage.getItem('popupSettings') ?? '')).toMatchObject({ textPrivacy: false })
  unmount()
  // After unmounting, the last message has disabled the menus again, and an empty list of names
  // shows that each listener was removed.
  expect([shell.sent.at(-1), shell.getSubscribedNames()]).toEqual([enabledMenus(false), []])
})

it('shows whether the system accepted the hotkey that dials a copied number', async () => {
  const shell = mockShell()
  const create = vi.spyOn(appToaster, 'create')
  await openPage()
  // The toasts must appear in the order of the results, one for each.
  for (const result of ['success', 'error']) shell.sendToPage('global-copy-number-hotkey-result', result)
  expect(create.mock.calls.map(([toast]) => [toast.type, toast.title])).toEqual([
    ['success', 'Hotkey saved successfully'],
    ['error', 'Failed to save Hotkey.'],
  ])
})
