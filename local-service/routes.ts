// Every route of the service. A new one is an entry here and, where it brings data of its own, a collection
// in the seed.
import type { Pbx } from '@/core/service/pbxes'
import type { Agents } from './agents'
import { listPage } from './collection'
import type { FileStorage } from './file-storage'
import { createPasswordRoutes, type PasswordResets } from './password-resets'
import type { SipPbx } from './pbx/sip-pbx'
import type { People } from './people'
import { createPhoneRoutes } from './phone-routes'
import { defineRoutes, Refusal } from './route-table'
import { createSecureFaxRoutes } from './secure-fax-routes'
import type { Person, Seed } from './seed'

export type RouteName = keyof ReturnType<typeof createRoutes>

interface Surroundings {
  data: Seed
  people: People
  agents: Agents
  passwordResets: PasswordResets
  files: FileStorage
  pbx: SipPbx | undefined
}

export function createRoutes(surroundings: Surroundings) {
  const { data, people } = surroundings
  const routes = defineRoutes({
    'POST /api/token/': {
      withoutToken: ({ text }) => people.checkPassword(text('username'), text('password')),
    },
    'POST /api/token/refresh/': {
      withoutToken: ({ text }) => people.refresh(text('refresh')),
    },

    'GET /pbxes/': ({ person, address }) => listPage(findPbxes(person), address),
    'GET /app/v1/pbxes/': ({ person, address }) =>
      listPage(
        findPbxes(person).map(({ id, name }) => ({ id, name })),
        address,
        { searched: ['name'] },
      ),
    'GET /app/v1/pbxes/{id}/': ({ person, parameter }) => {
      const pbx = data.pbxes.find(entry => String(entry.id) === parameter('id'))
      if (!pbx) throw new Refusal(404, { message: 'Not found.' })
      if (!person.pbx_ids.includes(pbx.id)) {
        throw new Refusal(403, { message: 'You do not have permission to perform this action.' })
      }
      return pbx
    },

    'GET /extensions/': ({ person, address }) =>
      listPage(
        ofPerson(person, data.extensions).filter(extension => extension.user_id === person.id),
        address,
      ),
    'GET /extensions/select/': ({ person, address }) =>
      listPage(ofPerson(person, data.extensions), address, { searched: ['name', 'number'] }),
    'GET /phone-numbers/': ({ person, address }) =>
      listPage(ofPerson(person, data.phoneNumbers), address, { searched: ['name', 'number'] }),
    'GET /app/v1/phone-numbers/{id}/': ({ person, parameter }) => {
      const number = ofPerson(person, data.phoneNumbers).find(entry => String(entry.id) === parameter('id'))
      if (!number) throw new Refusal(404, { message: 'Not found.' })
      return number
    },
    'GET /message-groups/': ({ person, address }) =>
      listPage(ofPerson(person, data.messageGroups), address, { searched: ['name'] }),
    'GET /faxes/': ({ person, address }) => {
      const unread = address.searchParams.get('unread')
      const faxes = ofPerson(person, data.faxes)
      return listPage(unread ? faxes.filter(fax => String(fax.read_at === null) === unread) : faxes, address)
    },
    'GET /app/v1/pbx/{pbxId}/system-settings/': ({ person, parameter }) => {
      const pbxId = Number(parameter('pbxId'))
      if (!person.pbx_ids.includes(pbxId)) throw new Refusal(404, { message: 'Not found.' })
      const settings = data.systemSettings.find(entry => entry.pbx_id === pbxId)
      return settings ?? { default_time_zone: 'America/New_York' }
    },
    'GET /app/v1/voip-profiles/': ({ person, address }) =>
      listPage(ofPerson(person, data.voipProfiles), address),

    'GET /users/select/': ({ person, address }) => {
      const pbxId = Number(address.searchParams.get('pbx_id'))
      const colleagues = data.people.filter(
        other => sharePbx(person, other) && (!pbxId || other.pbx_ids.includes(pbxId)),
      )
      return listPage(colleagues.map(toUser), address, { searched: ['full_name', 'email'] })
    },
    'GET /users/{id}/roles/': ({ person, parameter }) => {
      const user = data.people.find(entry => String(entry.id) === parameter('id'))
      if (!user || !sharePbx(person, user)) throw new Refusal(404, { message: 'Not found.' })
      const { roles, is_superuser, is_staff } = user
      return { roles, is_superuser, is_staff }
    },
  })
  return {
    ...routes,
    ...createPhoneRoutes(surroundings),
    ...createPasswordRoutes(surroundings.passwordResets),
    ...createSecureFaxRoutes(surroundings),
  }

  function findPbxes(person: Person): Pbx[] {
    const ids = new Set(person.pbx_ids)
    return data.pbxes.filter(pbx => ids.has(pbx.id))
  }
}

/** What belongs to the PBXs that the person may reach. */
function ofPerson<Entry extends { pbx_id: number }>(person: Person, entries: readonly Entry[]): Entry[] {
  const ids = new Set(person.pbx_ids)
  return entries.filter(entry => ids.has(entry.pbx_id))
}

function sharePbx(person: Person, other: Person): boolean {
  return person === other || other.pbx_ids.some(id => person.pbx_ids.includes(id))
}

function toUser({ id, first_name, last_name, email }: Person) {
  return { id, full_name: `${first_name} ${last_name}`, email }
}
