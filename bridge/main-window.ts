// Messages that show the main window or open a page in it.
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
  /** The link that the app was started with. Later requests return null. */
  'deep-link:take-launch-url': definePageRequest<string | null>('main'),
}

export const shellMessages = {
  'deep-link': defineShellMessage<[link: string]>(isString),
  /** The path of a page of the app, including query and hash. */
  'open-page': defineShellMessage<[path: string]>(isString),
  'open-messages': defineShellMessage<[thread?: ThreadReference]>(isUndefinedOr(isThreadReference)),
}
