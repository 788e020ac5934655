// Stores the message groups, with their numbers and members. The routes of other types of records read and change them.
import type { PhoneNumberRecord } from '@/core/service/phone-numbers'
import { Collection } from '../../collection'
import type { ServiceContext } from '../../record-types'
import { CLINICS_PBX_ID, DENTAL_PBX_ID, ORTHODONTICS_PBX_ID, type SeedUser } from '../../seed'

interface StoredMember {
  id: number
  extension_id: number
  created_at: string
}

export interface StoredMessageGroup {
  id: number
  pbx_id: number
  name: string
  /** The number from which texts are sent. */
  primary_number_id: number | null
  secondary_number_ids: number[]
  members: StoredMember[]
  created_at: string
  updated_at: string
}

export const FRONT_DESK_GROUP_ID = 1
export const REMINDERS_GROUP_ID = 2
export const RECEPTION_GROUP_ID = 3
const BILLING = 4
const FIRST_OF_CLINICS = 101

const CREATED_AT = '2026-01-05T09:00:00Z'

const GROUPS_OF_CLINICS = 120
/** Every 20th number of the clinics belongs to a message group. */
export const MESSAGE_GROUP_NUMBER_INDEX_STEP = 20
const FIRST_NUMBER_OF_CLINICS = 101
const FIRST_DESK = 10_002
const DESKS = 998

const ANNA = 1001
const JOSE = 1002
const MIA = 1003
const JOSE_AT_RECEPTION = 1007

/** Creates the store. Other types of records access it with `get(messageGroupStore)`. */
export default function messageGroupStore({ seed }: ServiceContext) {
  const collection = new Collection<StoredMessageGroup>(() => [
    group(FRONT_DESK_GROUP_ID, DENTAL_PBX_ID, 'Front desk', 1, [ANNA, JOSE, MIA]),
    group(REMINDERS_GROUP_ID, DENTAL_PBX_ID, 'Reminders', 2, [ANNA, JOSE, MIA]),
    group(RECEPTION_GROUP_ID, ORTHODONTICS_PBX_ID, 'Reception', 3, [JOSE_AT_RECEPTION]),
    // A group without a number.
    group(BILLING, DENTAL_PBX_ID, 'Billing', null, [MIA]),
    ...Array.from({ length: GROUPS_OF_CLINICS }, (_, index) =>
      group(
        FIRST_OF_CLINICS + index,
        CLINICS_PBX_ID,
        `Texts of clinic ${index + 1}`,
        FIRST_NUMBER_OF_CLINICS + index * MESSAGE_GROUP_NUMBER_INDEX_STEP,
        // Every seventh group has no members.
        Array.from(
          { length: index % 7 },
          (_member, position) => FIRST_DESK + ((index * 7 + position) % DESKS),
        ),
      ),
    ),
  ])

  /** Returns the ids of the groups to which one of the user's extensions belongs. */
  function idsOf(person: SeedUser): Set<number> {
    const lines = new Set(seed.extensions.filter(({ user_id }) => user_id === person.id).map(({ id }) => id))
    const groups = collection
      .of(person)
      .filter(({ members }) => members.some(member => lines.has(member.extension_id)))
    return new Set(groups.map(({ id }) => id))
  }

  return {
    routes: {},
    collection,
    idsOf,
    /** Returns the group to which a number belongs. */
    findByNumber: (numberId: number): StoredMessageGroup | undefined =>
      collection.all.find(entry => numberIdsOf(entry).includes(numberId)),
  }
}

/** Returns the ids of the group's numbers, the primary one first. */
function numberIdsOf({ primary_number_id, secondary_number_ids }: StoredMessageGroup): number[] {
  return primary_number_id === null ? secondary_number_ids : [primary_number_id, ...secondary_number_ids]
}

/** Returns the numbers of a group in the format of its members' inboxes. */
export function getGroupNumbers(group: StoredMessageGroup, numbers: Collection<PhoneNumberRecord>) {
  return numberIdsOf(group)
    .map(numberId => numbers.all.find(({ id }) => id === numberId))
    .filter(number => number !== undefined)
    .map(({ id, name, number, number_for_display, campaign_id }) => ({
      id,
      name,
      number,
      number_for_display,
      campaign_id: campaign_id ?? null,
      is_primary_sms: id === group.primary_number_id,
    }))
}

function group(
  id: number,
  pbx_id: number,
  name: string,
  primary_number_id: number | null,
  lineIds: readonly number[],
): StoredMessageGroup {
  return {
    id,
    pbx_id,
    name,
    primary_number_id,
    secondary_number_ids: [],
    members: lineIds.map((extension_id, index) => ({
      id: id * 1000 + index,
      extension_id,
      created_at: CREATED_AT,
    })),
    created_at: CREATED_AT,
    updated_at: CREATED_AT,
  }
}
