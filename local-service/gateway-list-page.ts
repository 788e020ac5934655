import type { GatewayListPage } from '../renderer/core/service/call-center-agents'

/** Returns a page in the list format of the gateway, selected by `limit` and `offset`. */
export function getGatewayListPage<Item>(all: Item[], { searchParams }: URL): GatewayListPage<Item> {
  const limit = Number(searchParams.get('limit') ?? 50)
  const offset = Number(searchParams.get('offset') ?? 0)
  return { items: all.slice(offset, offset + limit), total: all.length, limit, offset }
}
