import { forgetRecords, KeptRecords } from '@/core/storage/kept-records'
import { clearLeanPopupEnabled } from '@/core/storage/lean-popup'
import { SessionKey, StorageKey } from '@/core/storage/storage-keys'
import { clearStoredPbxChoice } from './pbx-choice'
import { clearUserSession, hasForeignRecord } from './user-session-record'

/** Removes what is kept of a user for the next start. */
export function forgetUser(): void {
  // Whoever signs in next has numbers of their own, and no business with what was searched or half written.
  localStorage.removeItem(StorageKey.LastUsedOutboundPhoneNumber)
  localStorage.removeItem(StorageKey.CallsPageSearchParams)
  localStorage.removeItem(StorageKey.ContactsLs)
  localStorage.removeItem(StorageKey.MessageDrafts)
  sessionStorage.removeItem(StorageKey.AdminReturnTo)
  for (const key of Object.values(SessionKey)) sessionStorage.removeItem(key)
  forgetRecords(KeptRecords.RefusedTexts)
  localStorage.removeItem(StorageKey.LastUsedFaxPhoneNumber)
  // Else the next user's faxes would be confirmed to this one.
  localStorage.removeItem(StorageKey.FaxEmailConfirmations)
  clearLeanPopupEnabled()
  clearStoredPbxChoice()
  clearUserSession()
}

/** The same at a start and at a sign-in, where somebody else's session has ended without a sign-out. */
export function forgetFormerUser(): void {
  if (hasForeignRecord()) forgetUser()
}
