// Every message between the shell and the pages of its windows, from the tables of the concerns. Both sides take
// their names, values and answers from here.
import * as callActions from './call-actions'
import * as hotkey from './copy-number-hotkey'
import * as deskPhones from './desk-phones'
import * as installation from './installation'
import * as mainWindow from './main-window'
import * as menus from './menus'
import type { AnswerOf, ValuesOf } from './message'
import * as popupWindow from './popup-window'
import * as updates from './updates'

/** What a page tells the shell. */
export const pageNotices = {
  ...callActions.pageNotices,
  ...deskPhones.pageNotices,
  ...hotkey.pageNotices,
  ...installation.pageNotices,
  ...mainWindow.pageNotices,
  ...menus.pageNotices,
  ...popupWindow.pageNotices,
  ...updates.pageNotices,
}

/** What a page asks the shell. */
export const pageRequests = {
  ...installation.pageRequests,
  ...mainWindow.pageRequests,
  ...popupWindow.pageRequests,
  ...updates.pageRequests,
}

/** What the shell tells a page. */
export const shellNotices = {
  ...callActions.shellNotices,
  ...deskPhones.shellNotices,
  ...hotkey.shellNotices,
  ...installation.shellNotices,
  ...mainWindow.shellNotices,
  ...menus.shellNotices,
  ...popupWindow.shellNotices,
  ...updates.shellNotices,
}

export type PageNotice = keyof typeof pageNotices
export type PageRequest = keyof typeof pageRequests
export type ShellNotice = keyof typeof shellNotices

export type NoticeValues<Name extends PageNotice> = ValuesOf<(typeof pageNotices)[Name]>
export type RequestValues<Name extends PageRequest> = ValuesOf<(typeof pageRequests)[Name]>
export type Answer<Name extends PageRequest> = AnswerOf<(typeof pageRequests)[Name]>
export type ShellValues<Name extends ShellNotice> = ValuesOf<(typeof shellNotices)[Name]>
