// The messages between the shell and the pages of its windows, merged from the tables of this folder. Shell and pages
// derive the names, values and results of messages from here. Only shared variables have their own channels.
import * as callActions from './call-actions'
import * as hotkey from './copied-number-hotkey'
import * as deskPhones from './desk-phones'
import * as menus from './menus'
import type { MessageValuesOf, RequestResultOf } from './message'
import * as mainWindow from './navigation'
import * as popupWindow from './popup-window'
import * as system from './system'
import * as updates from './updates'

/** Messages from a page to the shell, without a response. */
export const allMessagesToShell = {
  ...callActions.messagesToShell,
  ...deskPhones.messagesToShell,
  ...hotkey.messagesToShell,
  ...system.messagesToShell,
  ...mainWindow.messagesToShell,
  ...menus.messagesToShell,
  ...popupWindow.messagesToShell,
  ...updates.messagesToShell,
}

/** Requests from a page to the shell. Each has a response. */
export const allRequestsToShell = {
  ...system.requestsToShell,
  ...mainWindow.requestsToShell,
  ...popupWindow.requestsToShell,
  ...updates.requestsToShell,
}

/** Messages from the shell to a page. */
export const allMessagesToPages = {
  ...callActions.messagesToPages,
  ...deskPhones.messagesToPages,
  ...hotkey.messagesToPages,
  ...system.messagesToPages,
  ...mainWindow.messagesToPages,
  ...menus.messagesToPages,
  ...popupWindow.messagesToPages,
  ...updates.messagesToPages,
}

export type MessageToShellName = keyof typeof allMessagesToShell
export type RequestToShellName = keyof typeof allRequestsToShell
export type MessageToPageName = keyof typeof allMessagesToPages

export type MessageToShellValues<Name extends MessageToShellName> = MessageValuesOf<
  (typeof allMessagesToShell)[Name]
>
export type RequestToShellValues<Name extends RequestToShellName> = MessageValuesOf<
  (typeof allRequestsToShell)[Name]
>
export type RequestToShellResult<Name extends RequestToShellName> = RequestResultOf<
  (typeof allRequestsToShell)[Name]
>
export type MessageToPageValues<Name extends MessageToPageName> = MessageValuesOf<
  (typeof allMessagesToPages)[Name]
>
