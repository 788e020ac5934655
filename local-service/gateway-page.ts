import type { GatewayPage } from '@/core/service/user-agents'

/** How the gateway of the call center lists: by `limit` and `offset`, in its own form. */
export function listForGateway<Item>(all: Item[], { searchParams }: URL): GatewayPage<Item> {
  const limit = Number(searchParams.get('limit') ?? 50)
  const offset = Number(searchParams.get('offset') ?? 0)
  return { items: all.slice(offset, offset + limit), total: all.length, limit, offset }
}
