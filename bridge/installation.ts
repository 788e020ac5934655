// Gives pages access to the clipboard, and to facts about the computer and the installed app.
import { isString } from './checks'
import { definePageMessage, definePageRequest, defineShellMessage } from './message'

export const pageMessages = {
  'write-clipboard-text': definePageMessage<[text: string]>('any', isString),
}

export const pageRequests = {
  'get-partner-id': definePageRequest<string | null>('any'),
  /** Whether the shell was built for another processor and runs in emulation. */
  'is-translated': definePageRequest<boolean>('any'),
  'is-telemetry-disabled': definePageRequest<boolean>('any'),
  /** Epoch milliseconds; null if the server could not be reached. */
  'get-server-time': definePageRequest<number | null>('any'),
}

export const shellMessages = {
  'shell-log': defineShellMessage<[line: string]>(isString),
}
