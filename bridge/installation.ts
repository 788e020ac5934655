// What a page can't know of the machine and of the app that is installed on it.
import { isText } from './checks'
import { notice, request, shellNotice } from './message'

export const pageNotices = {
  'write-clipboard-text': notice<[text: string]>('any', isText),
}

export const pageRequests = {
  'get-partner-id': request<string | null>('any'),
  /** Whether a shell built for another processor runs translated. */
  'is-translated': request<boolean>('any'),
  'is-telemetry-disabled': request<boolean>('any'),
  /** Epoch milliseconds; null when no server could tell. */
  'get-server-time': request<number | null>('any'),
}

export const shellNotices = {
  'shell-log': shellNotice<[line: string]>(isText),
}
