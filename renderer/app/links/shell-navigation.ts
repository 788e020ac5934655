// Navigates the main window on behalf of the desktop shell: for links of the system, its menu and the call popup.
import { unwrapShellResponse, watchShellMessage } from '@/core/desktop/shell-link'
import { AppRoute } from '@/core/page/app-route'
import { getShellBridge } from '@/core/platform/platform'
import { type DeepLinkOptions, handleDeepLink } from './deep-links'

type Navigate = (address: string) => void

/** Requested once per page load, because the shell deletes the link when it returns it. */
let launchLink: Promise<string | null> | undefined
let isLaunchLinkFollowed = false

export function initDeepLinkListener(navigate: Navigate, options?: DeepLinkOptions): () => void {
  const follow = (link: string) => handleDeepLink(link, navigate, options)
  const stopHearing = watchShellMessage('deep-link', follow)
  let isListening = true
  launchLink ??= unwrapShellResponse(
    getShellBridge()?.invoke('deep-link:take-launch-url'),
    'Failed to fetch launch deep link',
  )
  launchLink.then(link => {
    if (!link || !isListening || isLaunchLinkFollowed) return
    isLaunchLinkFollowed = true
    follow(link)
  })
  return () => {
    isListening = false
    stopHearing()
  }
}

export function initSettingsHotkeyListener(navigate: Navigate): () => void {
  return watchShellMessage('open-settings', () => navigate(AppRoute.SETTINGS))
}

export function initGoToMessagingListener(navigate: Navigate): () => void {
  return watchShellMessage('open-messages', place => {
    const thread = place ? `?${new URLSearchParams({ threadId: String(place.threadId) })}` : ''
    navigate(AppRoute.MESSAGING + thread)
  })
}
