import type { ApiTransport } from '../http/transport'
import type { Page } from './paging'
import { createOperations } from './route'

/** An extension whose calls open a record on somebody's computer. */
export interface WorkstationExtension {
  id: number
  /** By which it is changed. */
  ext_id: number
  ext_name: string
  ext_number: string
  /** The computer: an IPv4 address, and a port after a colon. */
  remote_user?: string | null | undefined
  active: boolean
}

/** What a PBX can be connected to; each kind once, whether it is set up or not. */
export interface Integration {
  /** That of its kind: the same on every PBX. */
  id: number
  /** Its words are joined by underscores or hyphens. */
  name: string
  img_url?: string | null
  /** Both are HTML. */
  offer?: string | null
  description?: string | null
  status?: string | null
  activation?: { is_active: boolean } | null
  documentation_url?: string | null
  is_configured?: boolean
  /** The PBX's own record; null as long as it has none. */
  pbx_integration_id?: number | null
  auth2?: string | null
  remote_id?: string | null
  callback_url_v2?: string | null
  available_events?: string[] | null
  selected_events?: string[] | null
  extensions?: WorkstationExtension[] | null
}

export interface IntegrationChanges {
  active?: boolean
  auth2?: string
  remote_id?: string
  callback_url?: string
  event_selectors?: string[]
}

export interface WorkstationChanges {
  active?: boolean
  remote_user?: string | null | undefined
}

/** Secrets, with which partners ask the service in the name of the PBX. */
export interface IntegrationKeys {
  key: string
  token: string
  pid: string
}

type OfPbx = { pbx_id: number }

export interface IntegrationRoutes {
  'GET /app/v1/integrations/': { query: OfPbx; answer: Page<Integration> }
  'GET /app/v1/integrations/{id}/': { query: OfPbx; answer: Integration }
  'PATCH /app/v1/integrations/{id}/': { body: OfPbx & IntegrationChanges }
  'PATCH /app/v1/integrations/{id}/extensions/{extensionId}/': { body: OfPbx & WorkstationChanges }
  'GET /app/v1/pbxes/{pbxId}/integration-auth-keys/': { answer: IntegrationKeys | null }
  'POST /app/v1/pbxes/{pbxId}/integration-auth-keys/generate/': { answer: IntegrationKeys | null }
  'POST /app/v1/pbxes/{pbxId}/integration-auth-keys/regenerate/': { answer: IntegrationKeys | null }
  'DELETE /app/v1/pbxes/{pbxId}/integration-auth-keys/': unknown
}

export function createIntegrations(transport: ApiTransport) {
  const { call, find, list, send } = createOperations<IntegrationRoutes>(transport)
  return {
    getIntegrations: list('GET /app/v1/integrations/'),
    getIntegration: find('GET /app/v1/integrations/{id}/'),
    updateIntegration: send('PATCH /app/v1/integrations/{id}/'),
    updateWorkstation: send('PATCH /app/v1/integrations/{id}/extensions/{extensionId}/'),
    getKeys: call('GET /app/v1/pbxes/{pbxId}/integration-auth-keys/'),
    generateKeys: call('POST /app/v1/pbxes/{pbxId}/integration-auth-keys/generate/'),
    regenerateKeys: call('POST /app/v1/pbxes/{pbxId}/integration-auth-keys/regenerate/'),
    deleteKeys: call('DELETE /app/v1/pbxes/{pbxId}/integration-auth-keys/'),
  }
}
