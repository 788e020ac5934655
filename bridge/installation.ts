// Facts about the computer and the installed app that a page can't find out by itself.
import { isText } from './checks'
import { notice, request, shellNotice } from './message'

export const pageNotices = {
  'write-clipboard-text': notice<[text: string]>('any', isText),
}

export const pageRequests = {
  'get-partner-id': request<string | null>('any'),
  /** Whether the shell was built for another processor and runs in emulation. */
  'is-translated': request<boolean>('any'),
  'is-telemetry-disabled': request<boolean>('any'),
  /** Epoch milliseconds; null if the server could not be reached. */
  'get-server-time': request<number | null>('any'),
}

export const shellNotices = {
  'shell-log': shellNotice<[line: string]>(isText),
}
