// Handles scripts that failed to load, for example because a new release has replaced them. Browsers don't request a
// module again after an error, so the page must reload.
import { showErrorToast } from '@/core/announcements/toasts'
import { isDesktopApp } from '@/core/platform/platform'
import { isStorageBlocked } from '@/core/storage/blocked-storage'
import { appI18n } from '@/core/texts/app-i18n'
import { noop } from './noop'

const RELOADED_SCRIPT_KEY = 'reloaded-for-script'

/** Recognizes the error messages of the browsers, and that of the build for a missing style sheet. */
export function isMissingScriptError(error: unknown): error is Error {
  const errorMessages = /dynamically imported module|Importing a module script|Unable to preload/
  return error instanceof Error && errorMessages.test(error.message)
}

/** Reloads the page because of a missing script, if the network is available. Does so only once for each script. */
export async function reloadForMissingScript({ message }: Error): Promise<void> {
  // Without storage, the page would reload again and again.
  const mayHaveReloaded = isStorageBlocked || sessionStorage.getItem(RELOADED_SCRIPT_KEY) === message
  if (mayHaveReloaded || !(await canFetchPage())) return
  sessionStorage.setItem(RELOADED_SCRIPT_KEY, message)
  location.reload()
}

/** Reloads the page when the user retries. Shows an error without a network, because the reload would fail. */
export async function reloadPageIfOnline(): Promise<void> {
  // The pages of the desktop app are stored locally.
  if (isDesktopApp() || (await canFetchPage())) location.reload()
  else showErrorToast({ message: appI18n.t('common.genericError') })
}

async function canFetchPage(): Promise<boolean> {
  const page = await fetch(location.href, { cache: 'no-store' }).catch(noop)
  return page?.ok === true
}
