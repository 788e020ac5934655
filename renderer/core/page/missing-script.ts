// A browser asks for a script once: what has not come, or has made way for a newer version, comes only with a new start
// of the page.
import { noop } from './noop'

const KEY = 'started-anew-for'

/** In the words of the browsers, and of the build for a missing style. */
export function isMissingScript(error: unknown): error is Error {
  const words = /dynamically imported module|Importing a module script|Unable to preload/
  return error instanceof Error && words.test(error.message)
}

/** For a script without which the app is of no use. Waits for a network, and tries it once for each script. */
export async function startAnewFor({ message }: Error): Promise<void> {
  if (sessionStorage.getItem(KEY) === message) return
  const page = await fetch(location.href, { cache: 'no-store' }).catch(noop)
  if (!page?.ok) return
  sessionStorage.setItem(KEY, message)
  location.reload()
}
