// Whom the user has called last, for each PBX.
import { getDefaultStore } from 'jotai'
import { ContactSourceKind } from '@/core/formats/contact-sources'
import type { SessionUser } from '@/core/session/jwt'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { readLocalStorageValue } from '@/core/storage/local-storage'
import { nestedMapForm } from '@/core/storage/map-json'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asListOf, asMapOf, asNumber, asObject, asText } from '@/core/storage/stored-shapes'

interface ContactNumber {
  id: number
  number: string
  label: string
  isPrimary: boolean
  isExtension: boolean
  availableActions: readonly string[]
  availableQuickActions: readonly string[]
}

/** What is kept of a contact. */
interface CalledContact {
  id: number
  name: string
  defaultNumber?: ContactNumber
  numbers?: ContactNumber[]
  source: ContactSourceKind
  sourceName: string
}

/** A number as it was typed, or one of somebody's, of whom at least the name is known. */
export type DialTarget =
  | string
  | {
      contact: Pick<CalledContact, 'id' | 'name'> & Partial<CalledContact>
      contactNumber: Pick<ContactNumber, 'number'> & Partial<ContactNumber>
    }

/** With the number that was dialled. */
export type RecentContact = CalledContact & { defaultNumber: ContactNumber }

interface RecentCall {
  contact: RecentContact
  /** Who called; older versions didn't keep it. */
  userId?: UserId
  /** ISO 8601. */
  callTime: string
  numberOfCalls: number
}

type UserId = SessionUser['id']

const MOST_CALLS = 10
const LONGEST_EXTENSION = 5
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

const asRecentCalls = asListOf(
  asObject<RecentCall>({
    contact: asObject<RecentContact>({
      defaultNumber: asObject<ContactNumber>({ number: asText }),
    }),
    numberOfCalls: asNumber,
  }),
)

export const recentCallsAtom = storedAtom<ReadonlyMap<number, RecentCall[]>>(
  StorageKey.RecentCallMap,
  new Map(),
  asMapOf(asRecentCalls),
  nestedMapForm,
)

/** Older versions had one list for all PBXs: the first that asks takes it over. */
export function adoptFormerRecentCalls(pbxId: number): void {
  const former = readLocalStorageValue(StorageKey.RecentCallsList, [], asRecentCalls)
  if (former.length === 0) return
  store.set(recentCallsAtom, all => new Map(all).set(pbxId, former))
  localStorage.removeItem(StorageKey.RecentCallsList)
}

/** `findName`: of an extension. */
export function rememberRecentCall(
  pbxId: number | undefined,
  target: DialTarget,
  findName: (number: string) => string | undefined,
): void {
  const number = typeof target === 'string' ? target : target.contactNumber.number
  if (pbxId === undefined || IS_PARKING_LOT.test(number)) return
  adoptFormerRecentCalls(pbxId)
  const userId = store.get(userSessionDataAtom).sessionUser?.id
  store.set(recentCallsAtom, all => {
    const everybodys = all.get(pbxId) ?? []
    const calls = findOwnCalls(everybodys, userId)
    const earlier = calls.find(call => call.contact.defaultNumber.number === number)
    const contact = typeof target === 'string' ? earlier?.contact : keepContact(target)
    const call = {
      contact: contact ?? makeContact(number, findName),
      callTime: new Date().toISOString(),
      numberOfCalls: (earlier?.numberOfCalls ?? 0) + 1,
      ...(userId !== undefined && { userId }),
    }
    const own = [call, ...calls.filter(other => other !== earlier)].slice(0, MOST_CALLS)
    return new Map(all).set(pbxId, [...own, ...everybodys.filter(other => !calls.includes(other))])
  })
}

/** Whoever else works at this desk sees nothing of them. */
export function findOwnCalls(calls: readonly RecentCall[], userId: UserId): RecentCall[] {
  return calls.filter(call => call.userId === undefined || call.userId === userId)
}

/** No more of a patient than the name and the numbers stays on this machine. */
function keepContact({ contact, contactNumber }: Exclude<DialTarget, string>): RecentContact {
  const { id, name, numbers = [], source = ContactSourceKind.Unknown, sourceName = 'Recent Calls' } = contact
  return {
    // Made on the spot by a search that found nobody.
    id: id === -1 ? 0 : id,
    name,
    // Not everybody who names a colleague says that the number is a line's.
    defaultNumber: { ...PLAIN_NUMBER, isExtension: isExtension(contactNumber.number), ...contactNumber },
    numbers,
    source,
    sourceName,
  }
}

function makeContact(number: string, findName: (number: string) => string | undefined): RecentContact {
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
  return number.length <= LONGEST_EXTENSION
}
