// Navigates the main window on behalf of the desktop shell: for links of the system, its menu and the call popup.
import { setShellMessageListener, waitForShellResponseOrNull } from '@/core/desktop/shell-link'
import { AppRoute } from '@/core/page/app-route'
import { getShellBridge } from '@/core/platform/platform'
import { type DeepLinkOptions, handleDeepLink } from './deep-links'

type Navigate = (address: string) => void

/** The link that started the desktop app. Requested once per page load, because the shell returns it only once. */
let launchLink: Promise<string | null> | undefined
let wasLaunchLinkOpened = false

export function initDeepLinkListener(navigate: Navigate, options?: DeepLinkOptions): () => void {
  const openLink = (link: string) => handleDeepLink(link, navigate, options)
  const stopWatching = setShellMessageListener('deep-link', openLink)
  let isListening = true
  launchLink ??= waitForShellResponseOrNull(
    getShellBridge()?.invoke('deep-link:take-launch-url'),
    'Failed to fetch launch deep link',
  )
  launchLink.then(link => {
    if (!link || !isListening || wasLaunchLinkOpened) return
    wasLaunchLinkOpened = true
    openLink(link)
  })
  return () => {
    isListening = false
    stopWatching()
  }
}

export function initSettingsHotkeyListener(navigate: Navigate): () => void {
  return setShellMessageListener('open-settings', () => navigate(AppRoute.SETTINGS))
}

export function initGoToMessagingListener(navigate: Navigate): () => void {
  return setShellMessageListener('open-messages', target => {
    const thread = target ? `?${new URLSearchParams({ threadId: String(target.threadId) })}` : ''
    navigate(AppRoute.MESSAGING + thread)
  })
}
