// All messages between the shell and the pages of its windows, merged from the tables of this folder. Shell and pages
// derive the names, values and results of messages from here.
import * as callActions from './call-actions'
import * as hotkey from './copy-number-hotkey'
import * as deskPhones from './desk-phones'
import * as installation from './installation'
import * as mainWindow from './main-window'
import * as menus from './menus'
import type { AnswerOf, ValuesOf } from './message'
import * as popupWindow from './popup-window'
import * as updates from './updates'

/** Messages from a page to the shell, without a response. */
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

/** Requests from a page to the shell. Each has a response. */
export const pageRequests = {
  ...installation.pageRequests,
  ...mainWindow.pageRequests,
  ...popupWindow.pageRequests,
  ...updates.pageRequests,
}

/** Messages from the shell to a page. */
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
