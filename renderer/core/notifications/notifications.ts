// Shows notifications of the operating system. The desktop app has its own popup, so this only plays the sound there.
import { getDefaultStore } from 'jotai'
import { useSyncExternalStore } from 'react'
import { Logger } from '@/core/logging/logger'
import { noop } from '@/core/page/noop'
import { playSound, preloadSound } from '@/core/page/short-sounds'
import { isDesktopApp } from '@/core/platform/platform'
import { isDesktopUserAgent } from '@/core/platform/user-agent'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { appI18n } from '@/core/texts/app-i18n'
import NOTIFICATION_ICON_URL from '../../../assets/icon-notification.png'
import NOTIFICATION_SOUND_URL from '../../../assets/notification.mp3'

interface NotificationContent {
  title: string
  body: string
  /** All tabs show the same notifications. The system shows those with equal tags only once. */
  tag?: string
  onClick?: () => void
  /** Closes the notification when it aborts. */
  signal?: AbortSignal
}

const notificationsLogger = new Logger('notifications')

/** Reports the user's response to a request. Some browsers don't report a changed permission otherwise. */
const permissionResponses = new EventTarget()

export function useNotifications() {
  const permission = useSyncExternalStore(watchPermission, getPermission)
  return {
    isSupported: canShowSystemNotifications(),
    /** `undefined` on devices without notifications. */
    permission,
    hasGranted: permission === 'granted',
    requestPermission,
    sendSampleNotification,
    sendNotification,
  }
}

/** Subscribes to the permission, which the user can change in the browser's settings while the page is open. */
function watchPermission(onChange: () => void): () => void {
  const listeners = new AbortController()
  const { signal } = listeners
  const subscribe = async () => {
    const status = await navigator.permissions.query({ name: 'notifications' })
    status.addEventListener('change', onChange, { signal })
  }
  // Some browsers can't query this permission.
  subscribe().catch(noop)
  permissionResponses.addEventListener('change', onChange, { signal })
  return () => listeners.abort()
}

/** Returns false on phones, tablets and televisions. */
function canShowSystemNotifications(): boolean {
  return 'Notification' in window && (isDesktopApp() || isDesktopUserAgent())
}

function getPermission(): NotificationPermission | undefined {
  return canShowSystemNotifications() ? Notification.permission : undefined
}

async function requestPermission(): Promise<NotificationPermission | undefined> {
  if (!canShowSystemNotifications()) return undefined
  const permission = await Notification.requestPermission()
  permissionResponses.dispatchEvent(new Event('change'))
  return permission
}

async function sendNotification(content: NotificationContent): Promise<void> {
  const { hasNewTextSound } = getDefaultStore().get(appSettingsAtom).notifications
  await showNotification({ ...content, hasSound: hasNewTextSound })
}

function sendSampleNotification(): Promise<void> {
  return sendNotification({
    title: appI18n.t('notificationSettings.sample.title'),
    body: appI18n.t('notificationSettings.sample.body'),
  })
}

async function showNotification({
  hasSound,
  ...content
}: NotificationContent & { hasSound: boolean }): Promise<void> {
  if (!isDesktopApp()) {
    if (getPermission() !== 'granted') return
    try {
      createNotification(content)
    } catch (error) {
      notificationsLogger.debug(`Error creating notification: ${error}`)
      return
    }
  }
  if (hasSound) playSound(NOTIFICATION_SOUND_URL)
}

/** Shows a notification that closes when the user clicks it or returns to the page. */
function createNotification({ title, onClick, signal, ...content }: NotificationContent): void {
  const notification = new Notification(title, { ...content, icon: NOTIFICATION_ICON_URL })
  const listeners = new AbortController()
  const close = () => {
    listeners.abort()
    notification.close()
  }
  notification.onclose = () => listeners.abort()
  notification.onclick = () => {
    // Chromium doesn't bring the tab to the front by itself.
    window.focus()
    onClick?.()
    close()
  }
  const closeWhenVisible = () => document.visibilityState === 'visible' && close()
  document.addEventListener('visibilitychange', closeWhenVisible, { signal: listeners.signal })
  signal?.addEventListener('abort', close, { signal: listeners.signal })
}

export function preloadNotificationSound(): void {
  preloadSound(NOTIFICATION_SOUND_URL)
}
