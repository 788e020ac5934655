import type { ApiTransport } from '../http/transport'
import type { Page } from './pagination'
import { createRequestBuilders } from './route'

/** An extension whose calls open a record on a user's computer. */
export interface WorkstationExtension {
  id: number
  /** Identifies the extension in change requests. */
  ext_id: number
  ext_name: string
  ext_number: string
  /** The address of the computer, as `<IPv4 address>:<port>`. */
  remote_user?: string | null | undefined
  active: boolean
}

/** A product that a PBX can be connected to. The list contains each one, whether it is set up or not. */
export interface Integration {
  /** The id of the product, which is the same on every PBX. */
  id: number
  /** Words are separated by underscores or hyphens. */
  name: string
  img_url?: string | null
  /** HTML, like the description. */
  offer?: string | null
  description?: string | null
  status?: string | null
  activation?: { is_active: boolean } | null
  documentation_url?: string | null
  is_configured?: boolean
  /** The id of the PBX's settings for this integration, or null before they are created. */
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

/** Secrets that let partners send requests to the service on behalf of the PBX. */
export interface IntegrationAuthKeys {
  key: string
  token: string
  pid: string
}

type PbxReference = { pbx_id: number }

export interface IntegrationRoutes {
  'GET /app/v1/integrations/': { query: PbxReference; response: Page<Integration> }
  'GET /app/v1/integrations/{id}/': { query: PbxReference; response: Integration }
  'PATCH /app/v1/integrations/{id}/': { body: PbxReference & IntegrationChanges }
  'PATCH /app/v1/integrations/{id}/extensions/{extensionId}/': { body: PbxReference & WorkstationChanges }
  'GET /app/v1/pbxes/{pbxId}/integration-auth-keys/': { response: IntegrationAuthKeys | null }
  'POST /app/v1/pbxes/{pbxId}/integration-auth-keys/generate/': { response: IntegrationAuthKeys | null }
  'POST /app/v1/pbxes/{pbxId}/integration-auth-keys/regenerate/': { response: IntegrationAuthKeys | null }
  'DELETE /app/v1/pbxes/{pbxId}/integration-auth-keys/': unknown
}

export function createIntegrationApi(transport: ApiTransport) {
  const { call, find, list, repeat } = createRequestBuilders<IntegrationRoutes>(transport)
  return {
    getIntegrations: list('GET /app/v1/integrations/'),
    getIntegration: find('GET /app/v1/integrations/{id}/'),
    updateIntegration: repeat('PATCH /app/v1/integrations/{id}/'),
    updateWorkstation: repeat('PATCH /app/v1/integrations/{id}/extensions/{extensionId}/'),
    getKeys: call('GET /app/v1/pbxes/{pbxId}/integration-auth-keys/'),
    generateKeys: call('POST /app/v1/pbxes/{pbxId}/integration-auth-keys/generate/'),
    regenerateKeys: call('POST /app/v1/pbxes/{pbxId}/integration-auth-keys/regenerate/'),
    deleteKeys: call('DELETE /app/v1/pbxes/{pbxId}/integration-auth-keys/'),
  }
}
