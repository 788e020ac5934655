// Gives pages access to the clipboard, and to facts about the computer and the installed app.
import { isString } from './checks'
import { defineMessageToPage, defineMessageToShell, defineRequestToShell } from './message'

export const messagesToShell = {
  'write-clipboard-text': defineMessageToShell<[text: string]>('any', isString),
}

export const requestsToShell = {
  'get-partner-id': defineRequestToShell<string | null>('any'),
  /** Whether the shell was built for another processor and runs in emulation. */
  'is-translated': defineRequestToShell<boolean>('any'),
  'is-telemetry-disabled': defineRequestToShell<boolean>('any'),
  /** Epoch milliseconds; null if the server could not be reached. */
  'get-server-time': defineRequestToShell<number | null>('any'),
}

export const messagesToPages = {
  'shell-log': defineMessageToPage<[line: string]>(isString),
}
