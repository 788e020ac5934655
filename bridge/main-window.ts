// Messages that show the main window, and open pages and links.
import { isNonEmptyString, isNumber, isObjectWith, isOneOf, isString, isUndefinedOr } from './checks'
import { definePageMessage, definePageRequest, defineShellMessage } from './message'

interface ThreadReference {
  threadId: number | string
}

const isThreadReference = isObjectWith<ThreadReference>({
  threadId: (value): value is number | string => isNumber(value) || isString(value),
})

export const pageMessages = {
  /** Shows and focuses the main window. With `open-messages`, the window also opens the texts. */
  'focus-main-window': definePageMessage<[message?: 'open-messages', thread?: ThreadReference]>(
    'any',
    isUndefinedOr(isOneOf('open-messages')),
    isUndefinedOr(isThreadReference),
  ),
  'open-external-url': definePageMessage<[url: string]>('any', isNonEmptyString),
}

export const pageRequests = {
  'get-main-is-focused': definePageRequest<boolean>('any'),
  /** The link with which the app was started; null if there was none, and in all later responses. */
  'deep-link:take-launch-url': definePageRequest<string | null>('main'),
}

export const shellMessages = {
  'deep-link': defineShellMessage<[link: string]>(isString),
  /** The path of a page of the app, including query and hash. */
  'open-page': defineShellMessage<[path: string]>(isString),
  'open-messages': defineShellMessage<[thread?: ThreadReference]>(isUndefinedOr(isThreadReference)),
}
