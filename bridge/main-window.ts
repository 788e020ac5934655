// Leads the person to the main window, and to a place in it.
import { isFilledText, isMissingOr, isNumber, isOneOf, isRecord, isText } from './checks'
import { notice, request, shellNotice } from './message'

interface MessagesPlace {
  threadId: number | string
}

const isMessagesPlace = isRecord<MessagesPlace>({
  threadId: (value): value is number | string => isNumber(value) || isText(value),
})

export const pageNotices = {
  /** Brings the main window forward, and lets it open its texts if that is named. */
  'focus-main-window': notice<[notice?: 'open-messages', place?: MessagesPlace]>(
    'any',
    isMissingOr(isOneOf('open-messages')),
    isMissingOr(isMessagesPlace),
  ),
  'open-external-url': notice<[url: string]>('any', isFilledText),
}

export const pageRequests = {
  'get-main-is-focused': request<boolean>('any'),
  /** The link that the app was started with, once. */
  'deep-link:take-launch-url': request<string | null>('main'),
}

export const shellNotices = {
  'deep-link': shellNotice<[link: string]>(isText),
  /** The path of a page of the app, with what follows it in its address. */
  'open-page': shellNotice<[path: string]>(isText),
  'open-messages': shellNotice<[place?: MessagesPlace]>(isMissingOr(isMessagesPlace)),
}
