// Messages that show the main window, and open pages and links.
import {
  createObjectTypeGuard,
  createOneOfTypeGuard,
  createOptionalTypeGuard,
  isFiniteNumber,
  isNonEmptyString,
  isString,
} from './checks'
import { defineMessageToPage, defineMessageToShell, defineRequestToShell } from './message'

interface ThreadReference {
  threadId: number | string
}

const isThreadReference = createObjectTypeGuard<ThreadReference>({
  threadId: (value): value is number | string => isFiniteNumber(value) || isString(value),
})

export const messagesToShell = {
  /** Shows and focuses the main window. With `open-messages`, the window also opens the texts. */
  'focus-main-window': defineMessageToShell<[message?: 'open-messages', thread?: ThreadReference]>(
    'any',
    createOptionalTypeGuard(createOneOfTypeGuard('open-messages')),
    createOptionalTypeGuard(isThreadReference),
  ),
  'open-external-url': defineMessageToShell<[url: string]>('any', isNonEmptyString),
}

export const requestsToShell = {
  'get-main-is-focused': defineRequestToShell<boolean>('any'),
  /** The link with which the app was started; null if there was none, and in all later responses. */
  'deep-link:take-launch-url': defineRequestToShell<string | null>('main'),
}

export const messagesToPages = {
  'deep-link': defineMessageToPage<[link: string]>(isString),
  /** The path of a page of the app, including query and hash. */
  'open-page': defineMessageToPage<[path: string]>(isString),
  'open-messages': defineMessageToPage<[thread?: ThreadReference]>(
    createOptionalTypeGuard(isThreadReference),
  ),
}
