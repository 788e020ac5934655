// Access to the gateway that stores the custom statuses of agents and their history.
import type { ApiResponse } from '@/core/http/api-response'
import { unwrapResponse } from '@/core/http/unwrap-response'
import {
  type CustomStatusRecord,
  createCallCenterAgentApi,
  type GatewayListPage,
  type GatewayListQueryParams,
} from '@/core/service/call-center-agents'
import { getGatewayTransport } from '@/core/session/gateway-client'

const PAGE_SIZE = 100
const MAX_PAGES = 50
/** The id that the gateway sends for an agent without a custom status. */
const NO_CUSTOM_STATUS_ID = '00000000-0000-0000-0000-000000000000'

let gateway: ReturnType<typeof createCallCenterAgentApi> | undefined

export function getCallCenterAgentApi() {
  gateway ??= createCallCenterAgentApi(getGatewayTransport())
  return gateway
}

/**
 * Returns the page in a response: its `items` and the `total` of the list. Accepts `items: null` as an empty page, but
 * throws if there are no `items`.
 */
export function unwrapGatewayItemsAndTotal<Item>(
  response: ApiResponse<GatewayListPage<Item>>,
): GatewayListPage<Item> {
  const page = unwrapResponse(response)
  if (!Object.hasOwn(Object(page), 'items')) throw { ...response, ok: false, problem: 'UNKNOWN_ERROR' }
  return { ...page, items: page.items ?? [] }
}

/** Fetches all pages of a list, up to `MAX_PAGES`. Rejects if one page fails. */
export async function fetchAllPages<Item>(
  fetchPage: (query: GatewayListQueryParams) => Promise<ApiResponse<GatewayListPage<Item>>>,
): Promise<Item[]> {
  const items: Item[] = []
  for (let page = 0, offset = 0; page < MAX_PAGES; page++) {
    const responsePage = unwrapGatewayItemsAndTotal(await fetchPage({ limit: PAGE_SIZE, offset }))
    items.push(...responsePage.items)
    const size = responsePage.limit || PAGE_SIZE
    const next = (responsePage.offset ?? offset) + size
    if (!(items.length < responsePage.total) || responsePage.items.length < size || next <= offset) break
    offset = next
  }
  return items
}

/** A custom status that an administrator has defined, such as "Lunch". */
export interface AgentStatus {
  id: string
  name: string
  description: string
  availability: 'Online' | 'Away'
}

export function toAgentStatus({ id, name, description, availability }: CustomStatusRecord): AgentStatus {
  return {
    id: String(id),
    name,
    description: description ?? '',
    availability: availability === 'Online' ? 'Online' : 'Away',
  }
}

/** Returns the custom status of an agent, or `undefined` if the gateway reports that the agent has none. */
export function toCustomStatus(status: CustomStatusRecord | null | undefined): AgentStatus | undefined {
  const hasStatus = status && String(status.id ?? '') !== '' && status.id !== NO_CUSTOM_STATUS_ID
  return hasStatus ? toAgentStatus(status) : undefined
}
