// What a phone asks the service for, beside what it says to the PBX.
import type { Agents } from './agents'
import { getSipDomain } from './pbx/registrar'
import type { SipPbx } from './pbx/sip-pbx'
import { defineRoutes, Refusal } from './route-table'
import type { Person, Seed, SeedExtension } from './seed'

interface Surroundings {
  data: Seed
  agents: Agents
  /**
   * Undefined if the service runs without a PBX. Then there are no registration servers, the
   * status of a call is 404, and click-to-call starts nothing.
   */
  pbx: SipPbx | undefined
}

/**
 * The handlers look up the extension first, which also checks access, and only then touch `agents`
 * or `pbx`. The queue routes exist with and without `/app/v1` and share their handlers.
 */
export function createPhoneRoutes({ data, agents, pbx }: Surroundings) {
  return defineRoutes({
    'GET /extensions/{id}/sip-connection-info/': ({ person, parameter }) => {
      // The answer contains the SIP password, so it needs `findOwn` and not `findExtension`.
      const extension = findOwn(person, parameter('id'))
      return {
        domain: getSipDomain(extension),
        display_name: extension.name,
        username: extension.uuid,
        password: extension.sip_password,
        // The port is that of desk phones.
        registration_servers: pbx ? [{ sip_host: pbx.host, sip_port: 5061 }] : [],
      }
    },
    'GET /app/v1/calls/{uuid}/': ({ person, parameter }) => {
      const status = pbx?.getCallStatus(parameter('uuid'), person.pbx_ids)
      // Without a PBX the status is undefined too, so both cases end in the same 404.
      if (!status) throw notFound()
      return { status }
    },
    /** The phones of the extension ring; whoever picks up talks to the number. */
    'POST /app/v1/extensions/{extensionId}/click-to-call/': ({ person, parameter, text, read }) => {
      const { uuid } = findOwn(person, parameter('extensionId'))
      // Only a literal `true` counts: a missing value or the text "true" gives `isIntercom:
      // false`.
      const call = { isClickToCall: true, isIntercom: read('auto_answer') === true }
      // Not awaited, so the request is answered without waiting for the outcome of the call.
      void pbx?.outside(text('phone_number')).call(uuid, call)
    },

    'GET /app/v1/extensions/{id}/call-queues/agent/': getAgentStatus,
    'GET /extensions/{id}/call-queues/agent/': getAgentStatus,
    'PUT /app/v1/extensions/{id}/call-queues/log-in/': logIn,
    'PUT /extensions/{id}/call-queues/log-in/': logIn,
    'PUT /app/v1/extensions/{id}/call-queues/log-out/': logOut,
    'PUT /extensions/{id}/call-queues/log-out/': logOut,
    'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': ({
      person,
      parameter,
    }) => agents.getUserAgent(findExtension(person, parameter('extension_uuid'))),
    'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': ({
      person,
      parameter,
      read,
    }) => {
      const extension = findExtension(person, parameter('extension_uuid'))
      // Both values are passed on as they were read from the body.
      return agents.changeUserAgent(extension, read('agent_status_id'), read('logged_in'))
    },
  })

  function getAgentStatus({ person, parameter }: ExtensionCall) {
    return agents.getStatus(findExtension(person, parameter('id')))
  }

  function logIn({ person, parameter }: ExtensionCall) {
    agents.logIn(findExtension(person, parameter('id')))
  }

  function logOut({ person, parameter }: ExtensionCall) {
    agents.logOut(findExtension(person, parameter('id')))
  }

  /** By its id or its uuid. */
  function findExtension(person: Person, id: string): SeedExtension {
    // Path parameters are text, so the numeric id is converted: "1001" matches the id 1001.
    const extension = data.extensions.find(entry => String(entry.id) === id || entry.uuid === id)
    // An extension of a PBX that the person doesn't belong to gives the same 404 as one that
    // doesn't exist.
    if (!extension || !person.pbx_ids.includes(extension.pbx_id)) throw notFound()
    return extension
  }

  /** Nobody registers or calls as a colleague. */
  function findOwn(person: Person, id: string): SeedExtension {
    const extension = findExtension(person, id)
    // Again 404, so the answer doesn't reveal that a colleague's extension exists.
    if (extension.user_id !== person.id) throw notFound()
    return extension
  }
}

/**
 * What the shared queue handlers need from a call. Their paths must name the extension `{id}`, the
 * only parameter allowed here.
 */
interface ExtensionCall {
  person: Person
  parameter: (name: 'id') => string
}

/**
 * Only creates the refusal; the caller has to throw it.
 */
function notFound(): Refusal {
  return new Refusal(404, { message: 'Not found.' })
}
