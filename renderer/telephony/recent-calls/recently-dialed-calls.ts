// The contacts that the user has called recently, for each PBX.
import { getDefaultStore } from 'jotai'
import { ContactSourceKind } from '@/core/formats/contact-sources'
import { isSamePhoneNumber } from '@/core/formats/phone-numbers'
import type { SessionUser } from '@/core/session/jwt'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { readLocalStorageValue } from '@/core/storage/local-storage'
import { doubleEncodedMapJsonFormat } from '@/core/storage/map-json'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredListParser,
  createStoredMapParser,
  createStoredObjectParser,
  parseStoredNumber,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'

interface ContactNumber {
  id: number
  number: string
  label: string
  isPrimary: boolean
  isExtension: boolean
  availableActions: readonly string[]
  availableQuickActions: readonly string[]
}

/** The stored data of a contact. */
interface CalledContact {
  id: number
  name: string
  defaultNumber?: ContactNumber
  numbers?: ContactNumber[]
  source: ContactSourceKind
  sourceName: string
}

/** A typed number, or a number of a contact. At least the name of the contact is known. */
export type DialTarget =
  | string
  | {
      contact: Pick<CalledContact, 'id' | 'name'> & Partial<CalledContact>
      contactNumber: Pick<ContactNumber, 'number'> & Partial<ContactNumber>
    }

/** A contact with the number that was dialed. */
export type RecentlyDialedContact = CalledContact & { defaultNumber: ContactNumber }

interface RecentCall {
  contact: RecentlyDialedContact
  /** The user who made the call. Older versions didn't store it. */
  userId?: UserId
  /** ISO 8601. */
  callTime: string
  numberOfCalls: number
}

type UserId = SessionUser['id']

const MAX_CALLS = 10
const MAX_EXTENSION_LENGTH = 5
const IS_PARKING_LOT = /^59..$/

const PLAIN_NUMBER = {
  id: 0,
  label: 'work',
  isPrimary: false,
  isExtension: false,
  availableActions: [],
  availableQuickActions: [],
}

const store = getDefaultStore()

const parseRecentCalls = createStoredListParser(
  createStoredObjectParser<RecentCall>({
    contact: createStoredObjectParser<RecentlyDialedContact>({
      defaultNumber: createStoredObjectParser<ContactNumber>({ number: parseStoredString }),
    }),
    numberOfCalls: parseStoredNumber,
  }),
)

export const recentlyDialedCallsByPbxAtom = createStoredAtom<ReadonlyMap<number, RecentCall[]>>(
  StorageKey.RecentCallMap,
  new Map(),
  createStoredMapParser(parseRecentCalls),
  { format: doubleEncodedMapJsonFormat },
)

/** Migrates the list of older versions, which had one for all PBXs. The first PBX that is used gets it. */
export function migrateRecentlyDialedCalls(pbxId: number): void {
  const formerCalls = readLocalStorageValue(StorageKey.RecentCallsList, [], parseRecentCalls)
  if (formerCalls.length === 0) return
  store.set(recentlyDialedCallsByPbxAtom, all => new Map(all).set(pbxId, formerCalls))
  localStorage.removeItem(StorageKey.RecentCallsList)
}

/** Adds a call to the list. `findName` returns the name of an extension. */
export function storeRecentlyDialedCall(
  pbxId: number | undefined,
  target: DialTarget,
  findName: (number: string) => string | undefined,
): void {
  const number = typeof target === 'string' ? target : target.contactNumber.number
  if (pbxId === undefined || IS_PARKING_LOT.test(number)) return
  migrateRecentlyDialedCalls(pbxId)
  const userId = store.get(userSessionDataAtom).sessionUser?.id
  store.set(recentlyDialedCallsByPbxAtom, all => {
    const allCalls = all.get(pbxId) ?? []
    const calls = filterDialedCallsOfUser(allCalls, userId)
    // Older versions have stored a number again if its format was different.
    const earlier = calls.filter(call => isSamePhoneNumber(call.contact.defaultNumber.number, number))
    const known = earlier.find(call => call.contact.name) ?? earlier[0]
    const contact = typeof target === 'string' ? known?.contact : toStoredContact(target)
    const call = {
      contact: contact ?? createContact(number, findName),
      callTime: new Date().toISOString(),
      numberOfCalls: earlier.reduce((sum, call) => sum + call.numberOfCalls, 1),
      ...(userId !== undefined && { userId }),
    }
    const own = [call, ...calls.filter(otherCall => !earlier.includes(otherCall))].slice(0, MAX_CALLS)
    return new Map(all).set(pbxId, [...own, ...allCalls.filter(otherCall => !calls.includes(otherCall))])
  })
}

/** Returns the calls of this user, and those without a stored user. Several users may share a computer. */
export function filterDialedCallsOfUser(calls: readonly RecentCall[], userId: UserId): RecentCall[] {
  return calls.filter(call => call.userId === undefined || call.userId === userId)
}

/** Returns the data to store. Of a patient, only the name and the numbers may stay on this computer. */
function toStoredContact({ contact, contactNumber }: Exclude<DialTarget, string>): RecentlyDialedContact {
  const { id, name, numbers = [], source = ContactSourceKind.Unknown, sourceName = 'Recent Calls' } = contact
  return {
    // The search creates this id for a number without a contact.
    id: id === -1 ? 0 : id,
    name,
    // Some callers don't set `isExtension` for the number of a colleague.
    defaultNumber: { ...PLAIN_NUMBER, isExtension: isExtension(contactNumber.number), ...contactNumber },
    numbers,
    source,
    sourceName,
  }
}

function createContact(
  number: string,
  findName: (number: string) => string | undefined,
): RecentlyDialedContact {
  const isLine = isExtension(number)
  return {
    id: 0,
    name: (isLine && findName(number)) || '',
    defaultNumber: { ...PLAIN_NUMBER, number, isExtension: isLine },
    numbers: [],
    source: isLine ? ContactSourceKind.Extensions : ContactSourceKind.Unknown,
    sourceName: 'Recent Calls',
  }
}

function isExtension(number: string): boolean {
  return number.length <= MAX_EXTENSION_LENGTH
}
