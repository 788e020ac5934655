import type { ApiTransport, RequestOptions } from '../http/transport'
import type { ListQuery, Page } from './paging'
import { createOperations } from './route'

export interface Extension {
  id: number
  uuid: string
  number: string
  name: string
  type: string
  /** Of a line whose voicemails the user may hear. */
  voicemail_status?: { unread_count: number }
}

/** The `type` that the service gives a `Line`, a `CallQueue` … */
export function toExtensionType<Type extends string>(type: Type): `Extension${Type}` {
  return `Extension${type}`
}

/** How a softphone registers as the extension `sip:<username>@<domain>`, at one of the servers. */
export interface SipConnectionInfo {
  domain: string
  display_name: string
  username: string
  password: string
  registration_servers: { sip_host: string; sip_port: number }[]
}

interface ExtensionQuery extends ListQuery {
  pbx_id?: number | undefined
  type?: string | undefined
}

interface NewDialPlan {
  pbx_id: number
  name: string
  number: string | number
  omit_from_directory?: boolean | undefined
}

export interface ExtensionRoutes {
  'GET /app/v1/extensions/': { query: ExtensionQuery; answer: Page<Extension> }
  'PATCH /app/v1/extensions/{id}/': { body: object }
  'DELETE /app/v1/extensions/{id}/': unknown
  'PUT /app/v1/extensions/{id}/user-groups/': { body: object }
  'POST /app/v1/extensions/{id}/resend-secure-fax-link/': unknown
  'POST /app/v1/extensions/{id}/clear-dial-now/': unknown
  'GET /app/v1/extensions/{id}/mobile-devices/': unknown

  'GET /extensions/': { query: ExtensionQuery; answer: Page<Extension> }
  'GET /extensions/select/': { query: ExtensionQuery; answer: Page<Extension> }
  'GET /extensions/{id}/': { answer: Extension }
  'GET /extensions/{id}/sip-connection-info/': { answer: SipConnectionInfo }
  'GET /extensions/{id}/call-queues/agent/': unknown
  'PUT /extensions/{id}/call-queues/log-in/': unknown
  'PUT /extensions/{id}/call-queues/log-out/': unknown

  'POST /app/v1/pbxes/{pbxId}/extensions/': {
    body: { name: string; number: number; type: 'ExtensionDialPlan'; omit_from_directory: 0 | 1 }
  }
  'GET /app/v1/pbxes/{pbxId}/extension-lines/': unknown
  'POST /app/v1/pbxes/{pbxId}/extension-lines/': { body: object }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/bulk-update-location/': { body: object }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/mass-edit/': { body: object }
  'POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/delete-and-reassign/': { body: object }
  'PUT /app/v1/pbxes/{pbxId}/extension-lines/{id}/reset-sip-secret/': unknown
  'POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/set-active-state/': { body: object }
  'GET /app/v1/pbxes/{pbxId}/shared-voicemail-box/': unknown
  'POST /app/v1/pbxes/{pbxId}/shared-voicemail-box/': { body: object }
  'POST /app/v1/pbxes/{pbxId}/ring-groups/': { body: object }
  'PUT /app/v1/pbxes/{pbxId}/ring-groups/{id}/': { body: object }
  'POST /app/v1/pbxes/{pbxId}/call-queues/': { body: object }
  'PUT /app/v1/pbxes/{pbxId}/call-queues/{id}/': { body: object }
  'POST /app/v1/pbxes/{pbxId}/conference-rooms/': { body: object }
  'PUT /app/v1/pbxes/{pbxId}/conference-rooms/{id}/': { body: object }
  'POST /app/v1/pbxes/{pbxId}/virtual-fax-machines/': { body: object }
}

export function createExtensions(transport: ApiTransport) {
  const { call, find, send } = createOperations<ExtensionRoutes>(transport)
  return {
    getExtensions: find('GET /app/v1/extensions/'),
    /** The lines of the signed-in user alone; `getAllExtensions` finds everybody's. */
    listLegacy: find('GET /extensions/'),
    getExtensionInfo: call('GET /extensions/{id}/'),
    getAllExtensions: find('GET /extensions/select/'),
    getSipConnectionInfo: call('GET /extensions/{id}/sip-connection-info/'),
    getExtensionLines: call('GET /app/v1/pbxes/{pbxId}/extension-lines/'),
    getSharedVoicemailBoxes: call('GET /app/v1/pbxes/{pbxId}/shared-voicemail-box/'),

    createExtensionDialPlan: (
      { pbx_id, name, number, omit_from_directory }: NewDialPlan,
      options?: RequestOptions,
    ) =>
      send('POST /app/v1/pbxes/{pbxId}/extensions/')(
        pbx_id,
        {
          name,
          number: Number.parseInt(String(number), 10),
          type: 'ExtensionDialPlan',
          omit_from_directory: omit_from_directory ? 1 : 0,
        },
        options,
      ),
    createLine: send('POST /app/v1/pbxes/{pbxId}/extension-lines/'),
    createRingGroup: send('POST /app/v1/pbxes/{pbxId}/ring-groups/'),
    createCallQueue: send('POST /app/v1/pbxes/{pbxId}/call-queues/'),
    createConferenceRoom: send('POST /app/v1/pbxes/{pbxId}/conference-rooms/'),
    createVirtualFaxMachine: send('POST /app/v1/pbxes/{pbxId}/virtual-fax-machines/'),
    createSharedVoicemailBox: send('POST /app/v1/pbxes/{pbxId}/shared-voicemail-box/'),

    updateExtension: send('PATCH /app/v1/extensions/{id}/'),
    updateRingGroup: send('PUT /app/v1/pbxes/{pbxId}/ring-groups/{id}/'),
    updateCallQueue: send('PUT /app/v1/pbxes/{pbxId}/call-queues/{id}/'),
    updateConferenceRoom: send('PUT /app/v1/pbxes/{pbxId}/conference-rooms/{id}/'),
    updateUserGroups: send('PUT /app/v1/extensions/{id}/user-groups/'),
    deleteExtension: call('DELETE /app/v1/extensions/{id}/'),
    deleteAndReassign: send('POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/delete-and-reassign/'),

    resendSecureFaxLink: call('POST /app/v1/extensions/{id}/resend-secure-fax-link/'),
    bulkUpdateLocation: send('POST /app/v1/pbxes/{pbxId}/extension-lines/bulk-update-location/'),
    massEdit: send('POST /app/v1/pbxes/{pbxId}/extension-lines/mass-edit/'),
    resetSipSecret: call('PUT /app/v1/pbxes/{pbxId}/extension-lines/{id}/reset-sip-secret/'),
    clearDialNow: call('POST /app/v1/extensions/{id}/clear-dial-now/'),
    getMobileDevices: call('GET /app/v1/extensions/{id}/mobile-devices/'),
    setActiveState: send('POST /app/v1/pbxes/{pbxId}/extension-lines/{id}/set-active-state/'),

    getQueueAgentStatus: call('GET /extensions/{id}/call-queues/agent/'),
    queueLogin: call('PUT /extensions/{id}/call-queues/log-in/'),
    queueLogout: call('PUT /extensions/{id}/call-queues/log-out/'),
  }
}
