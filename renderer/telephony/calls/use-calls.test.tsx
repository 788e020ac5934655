import { act, render, screen } from '@testing-library/react'
import { afterEach, expect, it } from 'vitest'
import type { PhoneCall } from '../../../bridge/calls'
import { getCalls, removeCall, updateCall, upsertCall } from './call-list'
import { useCall, useCallUuids } from './use-calls'

const renders: string[] = []

function List() {
  renders.push('list')
  return useCallUuids().map(callUuid => <Card key={callUuid} callUuid={callUuid} />)
}

function Card({ callUuid }: { callUuid: string }) {
  renders.push(callUuid)
  return <p>{useCall(callUuid)?.status}</p>
}

function call(callUuid: string): PhoneCall {
  const rest = { isOnHold: false, isMuted: false, callSource: 'softphone', direction: 'inbound' } as const
  return { callUuid, status: 'RINGING', number: '1', name: null, startTime: null, ...rest }
}

afterEach(() => act(() => [...getCalls().keys()].forEach(removeCall)))

it('rerenders only the card of a changed call', () => {
  render(<List />)
  act(() => ['a', 'b'].map(call).forEach(upsertCall))
  renders.length = 0
  act(() => updateCall('b', { status: 'CONNECTED' }))
  expect(renders).toEqual(['b'])
  expect(screen.getByText('CONNECTED')).toBeDefined()
})
