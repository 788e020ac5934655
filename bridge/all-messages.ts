// The messages between the shell and the pages of its windows, merged from the tables of this folder. Shell and pages
// derive the names, values and results of messages from here. Only shared variables have their own channels.
import * as callActions from './call-actions'
import * as hotkey from './copy-number-hotkey'
import * as deskPhones from './desk-phones'
import * as installation from './installation'
import * as mainWindow from './main-window'
import * as menus from './menus'
import type { MessageValuesOf, RequestResultOf } from './message'
import * as popupWindow from './popup-window'
import * as updates from './updates'

/** Messages from a page to the shell, without a response. */
export const allPageMessages = {
  ...callActions.pageMessages,
  ...deskPhones.pageMessages,
  ...hotkey.pageMessages,
  ...installation.pageMessages,
  ...mainWindow.pageMessages,
  ...menus.pageMessages,
  ...popupWindow.pageMessages,
  ...updates.pageMessages,
}

/** Requests from a page to the shell. Each has a response. */
export const allPageRequests = {
  ...installation.pageRequests,
  ...mainWindow.pageRequests,
  ...popupWindow.pageRequests,
  ...updates.pageRequests,
}

/** Messages from the shell to a page. */
export const allShellMessages = {
  ...callActions.shellMessages,
  ...deskPhones.shellMessages,
  ...hotkey.shellMessages,
  ...installation.shellMessages,
  ...mainWindow.shellMessages,
  ...menus.shellMessages,
  ...popupWindow.shellMessages,
  ...updates.shellMessages,
}

export type PageMessageName = keyof typeof allPageMessages
export type PageRequestName = keyof typeof allPageRequests
export type ShellMessageName = keyof typeof allShellMessages

export type PageMessageValues<Name extends PageMessageName> = MessageValuesOf<(typeof allPageMessages)[Name]>
export type PageRequestValues<Name extends PageRequestName> = MessageValuesOf<(typeof allPageRequests)[Name]>
export type PageRequestResult<Name extends PageRequestName> = RequestResultOf<(typeof allPageRequests)[Name]>
export type ShellMessageValues<Name extends ShellMessageName> = MessageValuesOf<
  (typeof allShellMessages)[Name]
>
