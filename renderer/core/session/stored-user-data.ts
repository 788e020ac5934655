import { deleteIndexedDbDatabase, RecordDatabaseName } from '@/core/storage/indexed-db-records'
import { clearLeanPopupEnabled } from '@/core/storage/lean-popup'
import { SessionStorageKey, StorageKey } from '@/core/storage/storage-keys'
import { clearStoredPbxSelection } from './pbx-selection'
import { clearUserSession, isStoredSessionOfOtherUser } from './user-session-record'

/** Removes the session and other stored data of a user that the next user must not see. Settings stay. */
export function clearStoredUserData(): void {
  // The next user has other phone numbers, and must not see searches and drafts of this one.
  localStorage.removeItem(StorageKey.LastUsedOutboundPhoneNumber)
  localStorage.removeItem(StorageKey.CallsPageSearchParams)
  localStorage.removeItem(StorageKey.ContactsLs)
  localStorage.removeItem(StorageKey.MessageDrafts)
  sessionStorage.removeItem(StorageKey.AdminReturnTo)
  for (const key of Object.values(SessionStorageKey)) sessionStorage.removeItem(key)
  deleteIndexedDbDatabase(RecordDatabaseName.UnsentTexts)
  localStorage.removeItem(StorageKey.LastUsedFaxPhoneNumber)
  // Otherwise this user would get confirmation e-mails for the next user's faxes.
  localStorage.removeItem(StorageKey.FaxEmailConfirmations)
  clearLeanPopupEnabled()
  clearStoredPbxSelection()
  clearUserSession()
}

/**
 * Removes the stored data of the last user if another user is signed in now. A session can expire without a sign-out.
 */
export function clearStoredDataIfUserChanged(): void {
  if (isStoredSessionOfOtherUser()) clearStoredUserData()
}
