import type { Extension } from '@/core/service/extensions'
import type { Page } from '../../renderer/core/service/pagination'
import { Collection, listPage } from '../collection'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import type { SeedExtension, SeedUser } from '../seed'
import allUsers from './all-users'
import hotelRooms from './hotel-rooms'
import locations from './locations'
import voicemails from './voicemails'
import voipProfiles from './voip-profiles'

/** The type of shared voicemail boxes. All users of the PBX can see them, except for boxes with an owner. */
const SHARED_BOX = 'ExtensionSharedVoicemailBox'
/** The type of fax machines. All users of the PBX can see them, because they can move faxes to any machine. */
const FAX_MACHINE = 'ExtensionVirtualFaxMachine'

const DAY_MS = 24 * 60 * 60_000

/** The extensions as lists show them. `extension-settings.ts` contains their settings. */
export default function extensions({ seed, now, get }: ServiceContext) {
  const collection = new Collection(() => seed.extensions)
  const startedAt = now()
  const { all: listAllUsers } = get(allUsers)
  const { toProfileId } = get(voipProfiles)
  const { getLocation } = get(locations)
  const { getVoicemailFields } = get(voicemails)
  const { getRoomFields, setRoom } = get(hotelRooms)
  const isOwn = (person: SeedUser) => (extension: SeedExtension) => extension.user_id === person.id
  const isVisibleTo = (person: SeedUser) => (extension: SeedExtension) =>
    isOwn(person)(extension) ||
    extension.type === FAX_MACHINE ||
    (extension.type === SHARED_BOX && extension.user_id === null)

  const toLineRecord = ({ id, uuid, number, name, user_id, is_active = true }: SeedExtension) => ({
    id,
    extension_uuid: uuid,
    number,
    name,
    active: is_active,
    assigned_user_id: user_id,
    ...getRoomFields(uuid),
  })

  /**
   * Creates a function that completes extension records. Call it once for a whole list, because it looks up the names
   * of all users.
   */
  function createRecordBuilder(): (extension: SeedExtension) => Extension & { pbx_id: number } {
    const names = new Map(listAllUsers().map(user => [user.id, `${user.first_name} ${user.last_name}`]))
    const pbxes = new Map(seed.pbxes.map(pbx => [pbx.id, pbx]))
    return ({ user_id, sip_password: _, member_ids: _members, forwarded_to: _target, ...extension }) => {
      const name = names.get(user_id ?? 0)
      const pbx = pbxes.get(extension.pbx_id)
      const age = (extension.id % 400) * DAY_MS
      return {
        is_active: true,
        created_at: new Date(startedAt - 500 * DAY_MS + age).toISOString(),
        updated_at: new Date(startedAt - 500 * DAY_MS + age * 1.2).toISOString(),
        ...extension,
        ...(pbx && { pbx: { id: pbx.id, name: pbx.name, uuid: pbx.uuid } }),
        ...(extension.type === 'ExtensionLine' && {
          assigned_user: user_id && name ? { id: user_id, name } : null,
          assigned_profile: user_id && name ? { id: toProfileId(extension.pbx_id, user_id), name } : null,
          location: getLocation(extension.id),
        }),
      }
    }
  }

  const createPageFor = (person: SeedUser, { results, ...page }: Page<SeedExtension>) => {
    const toRecord = createRecordBuilder()
    return {
      ...page,
      results: results.map(extension => ({
        ...toRecord(extension),
        ...getVoicemailFields(person, extension),
      })),
    }
  }

  /** Creates a filter for a parameter that can be repeated. One matching value is enough. */
  const createIdFilter = (address: URL, key: string) => {
    const acceptedIds = address.searchParams.getAll(key)
    if (acceptedIds.some(id => !/^\d+$/.test(id)))
      throw new HttpError(400, { [key]: ['Enter a whole number.'] })
    return (id: number | undefined) => acceptedIds.length === 0 || acceptedIds.includes(String(id))
  }

  return {
    collection,
    createRecordBuilder,

    /** Adds an extension, which can then be called. */
    add(extension: SeedExtension): SeedExtension {
      collection.all.push(extension)
      seed.extensions.push(extension)
      return extension
    },
    remove(extension: SeedExtension): void {
      collection.remove(extension)
      seed.extensions.splice(seed.extensions.indexOf(extension), 1)
    },

    /**
     * Returns an extension of this user. Users can't register phones or make calls with the extension of a colleague.
     */
    findOwn(person: SeedUser, id: string): SeedExtension {
      const extension = collection.find(person, id)
      if (!isOwn(person)(extension)) throw new HttpError(404, { message: 'Not found.' })
      return extension
    },

    routes: defineRoutes({
      'GET /app/v1/extensions/': ({ person, address }) => {
        const matchesUser = createIdFilter(address, 'assigned_user_id')
        const matchesLocation = createIdFilter(address, 'location_id')
        const pbxId = address.searchParams.get('pbx_id')
        const found = collection
          .of(person)
          .filter(({ pbx_id }) => !pbxId || String(pbx_id) === pbxId)
          .map(createRecordBuilder())
          .filter(
            ({ assigned_user, location }) => matchesUser(assigned_user?.id) && matchesLocation(location?.id),
          )
        return listPage(found, address, {
          searched: [
            'name',
            'number',
            ({ assigned_user }) => assigned_user?.name ?? '',
            ({ location }) => location?.name ?? '',
          ],
          filters: { status_filter: ({ is_active }) => (is_active ? 'active' : 'inactive') },
        })
      },
      'GET /app/v1/pbxes/{pbxId}/extension-lines/': ({ person, parameter }) =>
        collection
          .of(person)
          .filter(({ pbx_id, type }) => String(pbx_id) === parameter('pbxId') && type === 'ExtensionLine')
          .map(toLineRecord),
      'PATCH /app/v1/extensions/bulk-hospitality/': ({ person, read }) => {
        const lines = [read('extension_ids')].flat().map(id => collection.find(person, String(id)))
        for (const line of lines) setRoom(line, read('hospitality') === true)
        return { updated_count: lines.length, failed_count: 0 }
      },
      'GET /extensions/': ({ person, address }) =>
        createPageFor(person, listPage(collection.of(person).filter(isVisibleTo(person)), address)),
      'GET /extensions/select/': ({ person, address }) =>
        createPageFor(person, collection.list(person, address, { searched: ['name', 'number'] })),
    }),
  }
}
