// Facts about the computer and the installed app that a page can't find out by itself.
import { isString } from './checks'
import { pageMessage, request, shellMessage } from './message'

export const pageMessages = {
  'write-clipboard-text': pageMessage<[text: string]>('any', isString),
}

export const pageRequests = {
  'get-partner-id': request<string | null>('any'),
  /** Whether the shell was built for another processor and runs in emulation. */
  'is-translated': request<boolean>('any'),
  'is-telemetry-disabled': request<boolean>('any'),
  /** Epoch milliseconds; null if the server could not be reached. */
  'get-server-time': request<number | null>('any'),
}

export const shellMessages = {
  'shell-log': shellMessage<[line: string]>(isString),
}
