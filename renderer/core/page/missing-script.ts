// A browser asks for a script once: what has not come, or has made way for a newer version, comes only with a new start
// of the page.
import { isDesktopApp } from '@/core/platform/platform'
import { appI18n } from '@/core/texts/app-i18n'
import { noop } from './noop'
import { showErrorToast } from './toasts'

const KEY = 'started-anew-for'

/** In the words of the browsers, and of the build for a missing style. */
export function isMissingScript(error: unknown): error is Error {
  const words = /dynamically imported module|Importing a module script|Unable to preload/
  return error instanceof Error && words.test(error.message)
}

/** For a script without which the app is of no use. Waits for a network, and tries it once for each script. */
export async function startAnewFor({ message }: Error): Promise<void> {
  if (sessionStorage.getItem(KEY) === message || !(await canFetchPage())) return
  sessionStorage.setItem(KEY, message)
  location.reload()
}

/** For somebody who tries again. Without a network nothing would come in place of what is open. */
export async function startAnew(): Promise<void> {
  // The desktop app has its pages with it.
  if (isDesktopApp() || (await canFetchPage())) location.reload()
  else showErrorToast({ message: appI18n.t('common.genericError') })
}

async function canFetchPage(): Promise<boolean> {
  const page = await fetch(location.href, { cache: 'no-store' }).catch(noop)
  return page?.ok === true
}
