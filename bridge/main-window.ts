// Messages that show the main window or open a page in it.
import { isNonEmptyString, isNumber, isOneOf, isOptional, isRecord, isString } from './checks'
import { pageMessage, request, shellMessage } from './message'

interface MessagesPlace {
  threadId: number | string
}

const isMessagesPlace = isRecord<MessagesPlace>({
  threadId: (value): value is number | string => isNumber(value) || isString(value),
})

export const pageMessages = {
  /** Shows and focuses the main window. With `open-messages`, the window also opens the texts. */
  'focus-main-window': pageMessage<[notice?: 'open-messages', place?: MessagesPlace]>(
    'any',
    isOptional(isOneOf('open-messages')),
    isOptional(isMessagesPlace),
  ),
  'open-external-url': pageMessage<[url: string]>('any', isNonEmptyString),
}

export const pageRequests = {
  'get-main-is-focused': request<boolean>('any'),
  /** The link that the app was started with. Later requests return null. */
  'deep-link:take-launch-url': request<string | null>('main'),
}

export const shellMessages = {
  'deep-link': shellMessage<[link: string]>(isString),
  /** The path of a page of the app, including query and hash. */
  'open-page': shellMessage<[path: string]>(isString),
  'open-messages': shellMessage<[place?: MessagesPlace]>(isOptional(isMessagesPlace)),
}
