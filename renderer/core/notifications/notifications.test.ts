import { fireEvent, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Logger } from '@/core/logging/logger'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { useNotifications } from './notifications'

const PHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Mobile/15E148'

class FakeNotification {
  static permission: NotificationPermission
  static requestPermission = vi.fn(async () => FakeNotification.permission)
  static shown: FakeNotification[] = []
  onclick = () => {}
  onclose = () => {}
  close = vi.fn(() => this.onclose())
  constructor(readonly title: string) {
    FakeNotification.shown.push(this)
  }
}

const getNotifications = () => renderHook(useNotifications).result.current
let play = vi.spyOn(HTMLMediaElement.prototype, 'play')

beforeEach(() => {
  FakeNotification.permission = 'granted'
  FakeNotification.shown = []
  FakeNotification.requestPermission.mockClear()
  vi.stubGlobal('Notification', FakeNotification)
  play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
  changeAppSettings('notifications', { hasNewTextSound: true })
})

interface Environment {
  permission?: NotificationPermission
  agent?: string
  isDesktop?: boolean
  isSilent?: boolean
}

it.each<[string, Environment, [shown: number, played: number]]>([
  ['a browser with permission', {}, [1, 1]],
  ['a browser with permission, with sounds off', { isSilent: true }, [1, 0]],
  ['a browser without permission', { permission: 'denied' }, [0, 0]],
  ['a phone', { agent: PHONE }, [0, 0]],
  ['the desktop app', { isDesktop: true }, [0, 1]],
  ['the desktop app, with sounds off', { isDesktop: true, isSilent: true }, [0, 0]],
])('shows notifications and plays sounds as allowed in %s', async (_where, environment, expected) => {
  const { permission = 'granted', agent = '', isDesktop = false, isSilent = false } = environment
  FakeNotification.permission = permission
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(agent)
  if (isDesktop) vi.stubGlobal('vantri', {})
  changeAppSettings('notifications', { hasNewTextSound: !isSilent })
  await getNotifications().sendNotification({ title: 'New message received!', body: 'Hello' })
  expect([FakeNotification.shown.length, play.mock.calls.length]).toEqual(expected)
})

it('closes when the user returns to the page', async () => {
  const onClick = vi.fn()
  await getNotifications().sendNotification({ title: 'a', body: 'b', onClick })
  const [notification] = FakeNotification.shown
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  fireEvent(document, new Event('visibilitychange'))
  expect(notification?.close).not.toHaveBeenCalled()
  visibility.mockReturnValue('visible')
  for (let times = 0; times < 2; times++) fireEvent(document, new Event('visibilitychange'))
  expect([notification?.close.mock.calls.length, onClick.mock.calls.length]).toEqual([1, 0])
})

it('shows the page before it handles a click', async () => {
  const calls: string[] = []
  vi.spyOn(window, 'focus').mockImplementation(() => void calls.push('focus'))
  const onClick = () => void calls.push('click')
  await getNotifications().sendNotification({ title: 'a', body: 'b', onClick })
  FakeNotification.shown[0]?.onclick()
  expect(calls).toEqual(['focus', 'click'])
})

it('closes when its signal aborts', async () => {
  const controller = new AbortController()
  await getNotifications().sendNotification({ title: 'a', body: 'b', signal: controller.signal })
  const [notification] = FakeNotification.shown
  expect(notification?.close).not.toHaveBeenCalled()
  controller.abort()
  expect(notification?.close).toHaveBeenCalledOnce()
})

it('never requests permission on phones, and handles browsers that throw', async () => {
  const debug = vi.spyOn(Logger.prototype, 'debug').mockImplementation(() => {})
  play.mockRejectedValue(new Error('no gesture'))
  await getNotifications().sendSampleNotification()
  vi.stubGlobal(
    'Notification',
    class extends FakeNotification {
      constructor() {
        super('')
        throw new TypeError('Illegal constructor')
      }
    },
  )
  await getNotifications().sendSampleNotification()
  expect(debug.mock.calls).toEqual([['Error creating notification: TypeError: Illegal constructor']])
  vi.stubGlobal('Notification', FakeNotification)
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(PHONE)
  const { hasGranted, requestPermission } = getNotifications()
  expect([hasGranted, await requestPermission(), FakeNotification.requestPermission.mock.calls]).toEqual([
    false,
    undefined,
    [],
  ])
})
