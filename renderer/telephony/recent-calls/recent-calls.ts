// Whom the user has called last, for each PBX.
import { getDefaultStore } from 'jotai'
import { ContactSourceKind } from '@/core/formats/contact-sources'
import { readLocalStorageValue } from '@/core/storage/local-storage'
import { nestedMapForm } from '@/core/storage/map-json'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'

interface ContactNumber {
  id: number
  number: string
  label: string
  isPrimary: boolean
  isExtension: boolean
  availableActions: string[]
  availableQuickActions: string[]
}

/** What is kept of a contact. */
export interface CalledContact {
  id: number
  name: string
  defaultNumber?: ContactNumber
  numbers?: ContactNumber[]
  source: ContactSourceKind
  sourceName: string
}

/** A number as it was typed, or one of a contact's. */
export type DialTarget = string | { contact: CalledContact; contactNumber: ContactNumber }

interface RecentCall {
  contact: CalledContact & { defaultNumber: ContactNumber }
  /** ISO 8601. */
  callTime: string
  numberOfCalls: number
}

const MOST_CALLS = 10
const LONGEST_EXTENSION = 5
const IS_PARKING_LOT = /^59..$/

const store = getDefaultStore()

export const recentCallsAtom = storedAtom<ReadonlyMap<number, RecentCall[]>>(
  StorageKey.RecentCallMap,
  new Map(),
  nestedMapForm,
)

/** Older versions had one list for all PBXs: the first that asks takes it over. */
export function adoptFormerRecentCalls(pbxId: number): void {
  const former = readLocalStorageValue<RecentCall[]>(StorageKey.RecentCallsList, [])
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
  store.set(recentCallsAtom, all => {
    const calls = all.get(pbxId) ?? []
    const earlier = calls.find(call => call.contact.defaultNumber.number === number)
    const contact = typeof target === 'string' ? earlier?.contact : keepContact(target)
    const call = {
      contact: contact ?? makeContact(number, findName),
      callTime: new Date().toISOString(),
      numberOfCalls: (earlier?.numberOfCalls ?? 0) + 1,
    }
    const others = calls.filter(other => other !== earlier)
    return new Map(all).set(pbxId, [call, ...others].slice(0, MOST_CALLS))
  })
}

function keepContact({ contact, contactNumber }: Exclude<DialTarget, string>): RecentCall['contact'] {
  // Made on the spot by a search that found nobody.
  const id = contact.id === -1 ? 0 : contact.id
  return { ...contact, id, defaultNumber: contactNumber }
}

function makeContact(
  number: string,
  findName: (number: string) => string | undefined,
): RecentCall['contact'] {
  const isExtension = number.length <= LONGEST_EXTENSION
  return {
    id: 0,
    name: (isExtension && findName(number)) || '',
    defaultNumber: {
      id: 0,
      number,
      label: 'work',
      isPrimary: false,
      isExtension,
      availableActions: [],
      availableQuickActions: [],
    },
    numbers: [],
    source: isExtension ? ContactSourceKind.Extensions : ContactSourceKind.Unknown,
    sourceName: 'Recent Calls',
  }
}
