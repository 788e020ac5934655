// Messages that show the main window or open a page in it.
import { isFilledText, isMissingOr, isNumber, isOneOf, isRecord, isText } from './checks'
import { notice, request, shellNotice } from './message'

interface MessagesPlace {
  threadId: number | string
}

const isMessagesPlace = isRecord<MessagesPlace>({
  threadId: (value): value is number | string => isNumber(value) || isText(value),
})

export const pageNotices = {
  /** Shows and focuses the main window. With `open-messages`, the window also opens the texts. */
  'focus-main-window': notice<[notice?: 'open-messages', place?: MessagesPlace]>(
    'any',
    isMissingOr(isOneOf('open-messages')),
    isMissingOr(isMessagesPlace),
  ),
  'open-external-url': notice<[url: string]>('any', isFilledText),
}

export const pageRequests = {
  'get-main-is-focused': request<boolean>('any'),
  /** The link that the app was started with. Later requests return null. */
  'deep-link:take-launch-url': request<string | null>('main'),
}

export const shellNotices = {
  'deep-link': shellNotice<[link: string]>(isText),
  /** The path of a page of the app, including query and hash. */
  'open-page': shellNotice<[path: string]>(isText),
  'open-messages': shellNotice<[place?: MessagesPlace]>(isMissingOr(isMessagesPlace)),
}
