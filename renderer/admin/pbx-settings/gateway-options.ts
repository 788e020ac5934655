import type { ProviderGateway } from '@/core/service/staff-pbx-settings'

type GatewayUse = 'outbound' | 'emergency' | 'international'

interface GatewayOption {
  id: number
  label: string
  isDisabled?: boolean
}

const GATEWAY_FILTERS: Record<GatewayUse, (gateway: ProviderGateway) => boolean> = {
  outbound: ({ inbound_outbound, primary_outbound }) => inbound_outbound === 'outbound' && primary_outbound,
  emergency: ({ inbound_outbound }) => inbound_outbound === '911',
  international: ({ inbound_outbound, primary_international }) =>
    primary_international && ['outbound', 'international'].includes(inbound_outbound),
}

/**
 * Returns options for one kind of call, with a single gateway for each name. The current gateway is included even if it
 * can't be selected any more.
 */
export function getProviderGatewayOptions(
  gateways: readonly ProviderGateway[],
  use: GatewayUse,
  currentId: number | null,
): GatewayOption[] {
  const gatewaysByName = new Map<string, ProviderGateway>()
  for (const gateway of gateways.filter(GATEWAY_FILTERS[use])) {
    const name = getGatewayName(gateway).toLowerCase()
    const existing = gatewaysByName.get(name)
    gatewaysByName.set(name, existing ? getPreferredGateway(existing, gateway, currentId) : gateway)
  }
  const options = [...gatewaysByName.values()].map(gateway => ({
    id: gateway.id,
    label: formatLabel(gateway),
  }))
  if (currentId === null || options.some(({ id }) => id === currentId)) return options
  const current = gateways.find(({ id }) => id === currentId)
  return [
    { id: currentId, label: current ? formatLabel(current) : String(currentId), isDisabled: true },
    ...options,
  ]
}

/** Returns which of two gateways with the same name to offer as an option. The current gateway takes precedence. */
function getPreferredGateway(
  first: ProviderGateway,
  second: ProviderGateway,
  currentId: number | null,
): ProviderGateway {
  if (second.id === currentId) return second
  if (first.id === currentId) return first
  for (const flag of ['primary_outbound', 'primary_international'] as const) {
    if (first[flag] !== second[flag]) return first[flag] ? first : second
  }
  const byPriority = getPriority(first) - getPriority(second)
  if (byPriority !== 0) return byPriority < 0 ? first : second
  return first.id > second.id ? first : second
}

function getPriority({ priority }: ProviderGateway): number {
  return priority ?? Number.MAX_SAFE_INTEGER
}

function getGatewayName({ gateway_name, name, id }: ProviderGateway): string {
  return (gateway_name || name || String(id)).trim()
}

function formatLabel({ name, gateway_name, id }: ProviderGateway): string {
  return name?.trim() || gateway_name?.trim() || String(id)
}
