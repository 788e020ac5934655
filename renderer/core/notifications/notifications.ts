// The one place that shows the notifications of the operating system. The desktop app has its call popup for that
// and only plays the sound.
import { getDefaultStore } from 'jotai'
import { Logger } from '@/core/logging/logger'
import { isDesktopApp } from '@/core/platform/platform'
import { isDesktopUserAgent } from '@/core/platform/user-agent'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import NOTIFICATION_ICON_URL from '../../../assets/icon-notification.png'
import NOTIFICATION_SOUND_URL from '../../../assets/notification.mp3'

interface NotificationContent {
  title: string
  body: string
  onClick?: () => void
}

const notificationsLogger = new Logger('notifications')

export function useNotifications() {
  return { hasGranted: hasGranted(), requestPermission, sendSampleNotification, sendNotification }
}

/** Phones, tablets and televisions are never asked. */
function canShowSystemNotifications(): boolean {
  return 'Notification' in window && (isDesktopApp() || isDesktopUserAgent())
}

function hasGranted(): boolean {
  return canShowSystemNotifications() && Notification.permission === 'granted'
}

async function requestPermission(): Promise<NotificationPermission | undefined> {
  return canShowSystemNotifications() ? Notification.requestPermission() : undefined
}

async function sendNotification(content: NotificationContent): Promise<void> {
  const { hasNewTextSound } = getDefaultStore().get(appSettingsAtom).notifications
  await showNotification({ ...content, playSound: hasNewTextSound })
}

function sendSampleNotification(): Promise<void> {
  return sendNotification({
    title: 'Notifications are enabled!',
    body: 'Vantri Notifications will help you stay up to date with your customers.',
  })
}

async function showNotification({
  playSound,
  ...content
}: NotificationContent & { playSound: boolean }): Promise<void> {
  if (!isDesktopApp()) {
    if (!hasGranted()) return
    try {
      createNotification(content)
    } catch (error) {
      notificationsLogger.debug(`Error creating notification: ${error}`)
      return
    }
  }
  if (playSound) await playNotificationSound()
}

/** It goes when it is clicked, and when the user is back at the page. */
function createNotification({ title, body, onClick }: NotificationContent): void {
  const notification = new Notification(title, { body, icon: NOTIFICATION_ICON_URL })
  const closing = new AbortController()
  const close = () => {
    closing.abort()
    notification.close()
  }
  notification.onclose = () => closing.abort()
  notification.onclick = () => {
    onClick?.()
    close()
  }
  const closeWhenSeen = () => document.visibilityState === 'visible' && close()
  document.addEventListener('visibilitychange', closeWhenSeen, { signal: closing.signal })
}

async function playNotificationSound(): Promise<void> {
  try {
    await new Audio(NOTIFICATION_SOUND_URL).play()
  } catch (error) {
    notificationsLogger.debug(`Error playing notification sound: ${error}`)
  }
}
