// Stores the page to return to when the administration closes, separately for each tab.
import { getDefaultStore } from 'jotai'
import {
  getPathAfterPbxSwitch,
  getQueryStringAfterPbxSwitch,
} from '@/app/pbx-switching/path-after-pbx-switch'
import { AppRoute } from '@/core/page/app-route'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { StorageKey } from '@/core/storage/storage-keys'
import {
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

interface ReturnPage {
  pathname: string
  search: string
  userId: string
  pbxId?: number
}

const parseReturnPage = createStoredObjectParser<ReturnPage>(
  { pathname: parseStoredString, search: parseStoredString, userId: parseStoredString },
  { pbxId: parseStoredNumber },
)

export function setAdminReturnTo(pathname: string, search: string): void {
  sessionStorage.setItem(StorageKey.AdminReturnTo, JSON.stringify({ pathname, search, ...getViewer() }))
}

/**
 * Returns the path of the stored page, or of the home page if this user has stored none. After a switch to another PBX,
 * returns the start of the page's area, because the record on the page belongs to the previous PBX.
 */
export function getAdminReturnTo(): string {
  const returnPage = loadReturnPage()
  const viewer = getViewer()
  if (returnPage?.userId !== viewer.userId) return AppRoute.HOME
  const { pathname, search, pbxId } = returnPage
  if (pbxId === viewer.pbxId) return pathname + search
  const start = getPathAfterPbxSwitch(pathname)
  const queryString = getQueryStringAfterPbxSwitch(start, search)
  return queryString ? `${start}?${queryString}` : start
}

function getViewer() {
  const { sessionUser, pbxId } = getDefaultStore().get(userSessionDataAtom)
  return { userId: String(sessionUser?.id), pbxId }
}

function loadReturnPage(): ReturnPage | undefined {
  try {
    return parseReturnPage(JSON.parse(sessionStorage.getItem(StorageKey.AdminReturnTo) ?? 'null'))
  } catch {
    return undefined
  }
}
