import { expect, it } from 'vitest'
import type { ProviderGateway } from '@/core/service/staff-pbx-settings'
import { getProviderGatewayOptions } from './gateway-options'

function gateway(id: number, rest: Partial<ProviderGateway> = {}): ProviderGateway {
  return {
    id,
    name: `Gateway ${id}`,
    gateway_name: 'denver-1',
    inbound_outbound: 'outbound',
    primary_outbound: true,
    primary_international: false,
    priority: 5,
    ...rest,
  }
}
const idsOf = (gateways: ProviderGateway[], current: number | null = null) =>
  getProviderGatewayOptions(gateways, 'outbound', current).map(({ id }) => id)

it.each([
  ['the one in use', [gateway(1, { priority: 1 }), gateway(2)], 2, [2]],
  [
    'the one for international calls too',
    [gateway(1, { primary_international: true }), gateway(2, { priority: 1 })],
    null,
    [1],
  ],
  [
    'the lower priority',
    [gateway(1), gateway(2, { priority: null }), gateway(3, { priority: 4 })],
    null,
    [3],
  ],
  ['the later one', [gateway(1), gateway(2, { gateway_name: ' DENVER-1 ' })], null, [2]],
])('lists, of several gateways to the same place, %s', (_which, gateways, current, expected) => {
  expect(idsOf(gateways, current)).toEqual(expected)
})

it('lists the gateway in use as disabled if it can no longer be selected', () => {
  const old = gateway(7, { name: 'Old carrier', primary_outbound: false })
  expect(getProviderGatewayOptions([gateway(1), old], 'outbound', 7)[0]).toEqual({
    id: 7,
    label: 'Old carrier',
    isDisabled: true,
  })
  expect(getProviderGatewayOptions([gateway(1)], 'emergency', 9)).toEqual([
    { id: 9, label: '9', isDisabled: true },
  ])
})
