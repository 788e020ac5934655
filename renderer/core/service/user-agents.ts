/** A person at an extension, as the call center's gateway knows them. */
export interface GatewayUserAgent {
  id: number | string
  user_id: number
  user_uuid: string
  user_first_name: string
  user_last_name: string
  extension_uuid: string
  /** None, or one whose id is all zeros, when the person chose none. */
  agent_status: GatewayAgentStatus | null
  /** Logged in to the extension's call queues. */
  logged_in: boolean
  created_at: string
  /** When the person's state changed last. */
  updated_at: string
}

/** A status that the PBX's administrators made, such as "Lunch". */
export interface GatewayAgentStatus {
  id: number | string
  name: string
  description?: string
  availability: string
  pbx_id?: number
}

export interface UserAgentRoutes {
  'GET /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': {
    answer: GatewayUserAgent
  }
  'PATCH /call-center-user-agents/v1/pbxes/{pbx_uuid}/user-agents/{extension_uuid}': {
    body: { agent_status_id: string | null; logged_in: boolean }
    answer: GatewayUserAgent
  }
}
