import type { ProviderGateway } from '@/core/service/pbx-setup'

type GatewayUse = 'outbound' | 'emergency' | 'international'

interface GatewayOption {
  id: number
  label: string
  isDisabled?: boolean
}

const IS_FOR: Record<GatewayUse, (gateway: ProviderGateway) => boolean> = {
  outbound: ({ inbound_outbound, primary_outbound }) => inbound_outbound === 'outbound' && primary_outbound,
  emergency: ({ inbound_outbound }) => inbound_outbound === '911',
  international: ({ inbound_outbound, primary_international }) =>
    primary_international && ['outbound', 'international'].includes(inbound_outbound),
}

/** Returns the gateways for one kind of call. The current one is included even if it can't be selected any more. */
export function getGatewayOptions(
  gateways: readonly ProviderGateway[],
  use: GatewayUse,
  currentId: number | null,
): GatewayOption[] {
  const kept = new Map<string, ProviderGateway>()
  for (const gateway of gateways.filter(IS_FOR[use])) {
    const name = readName(gateway).toLowerCase()
    const other = kept.get(name)
    kept.set(name, other ? choose(other, gateway, currentId) : gateway)
  }
  const options = [...kept.values()].map(gateway => ({ id: gateway.id, label: describe(gateway) }))
  if (currentId === null || options.some(({ id }) => id === currentId)) return options
  const current = gateways.find(({ id }) => id === currentId)
  return [
    { id: currentId, label: current ? describe(current) : String(currentId), isDisabled: true },
    ...options,
  ]
}

/** Returns which of two gateways to the same place is listed. */
function choose(one: ProviderGateway, other: ProviderGateway, currentId: number | null): ProviderGateway {
  if (other.id === currentId) return other
  if (one.id === currentId) return one
  for (const mark of ['primary_outbound', 'primary_international'] as const) {
    if (one[mark] !== other[mark]) return one[mark] ? one : other
  }
  const byPriority = readPriority(one) - readPriority(other)
  if (byPriority !== 0) return byPriority < 0 ? one : other
  return one.id > other.id ? one : other
}

function readPriority({ priority }: ProviderGateway): number {
  return priority ?? Number.MAX_SAFE_INTEGER
}

function readName({ gateway_name, name, id }: ProviderGateway): string {
  return (gateway_name || name || String(id)).trim()
}

function describe({ name, gateway_name, id }: ProviderGateway): string {
  return name?.trim() || gateway_name?.trim() || String(id)
}
