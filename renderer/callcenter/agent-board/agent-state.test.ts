import { expect, it } from 'vitest'
import type { CallCenterAgentRecord } from '@/core/service/call-center-agents'
import {
  formatAgentStateStart,
  formatTimeInState,
  getAgentFirstAndLastName,
  getAgentStateDisplay,
} from './agent-state'

const AGENT: CallCenterAgentRecord = {
  id: 1,
  user_id: 1,
  user_uuid: 'anna',
  user_first_name: '',
  user_last_name: '',
  extension_uuid: 'line',
  agent_status: null,
  logged_in: false,
  created_at: '',
  updated_at: '',
}

it.each([
  // In the queue, a leftover custom status is ignored.
  [{ id: 'lunch', availability: 'Away' }, true, 'IN_QUEUE', 'In Queue', 'green'],
  [{ id: 'lunch', availability: 'busy' }, false, 'lunch', 'Away', 'red'],
  [{ id: 'paper', availability: 'Online' }, false, 'paper', 'Online', 'blue'],
  [
    { id: '00000000-0000-0000-0000-000000000000', availability: '' },
    false,
    'OUT_OF_QUEUE',
    'Offline',
    'gray',
  ],
])('shows %j, in the queue: %s, as %s', (status, logged_in, value, label, color) => {
  const agent = { ...AGENT, agent_status: { name: 'Own', ...status }, logged_in }
  expect(getAgentStateDisplay(agent)).toEqual({ value, label, color })
})

it('formats how long an agent has had a state, and since when', () => {
  const since = new Date(2026, 0, 5, 15, 7)
  const after = (minutes: number) =>
    formatTimeInState(since.toISOString(), since.getTime() + minutes * 60_000)
  expect([0.75, 1, 61, 150].map(after)).toEqual(['Just Now', '1 mins', '1 hour', '2 hours'])
  expect(formatAgentStateStart(since.toISOString())).toMatch(/^JAN 5, 3:07\sPM$/)
  expect([formatTimeInState(null, Date.now()), formatAgentStateStart(undefined)]).toEqual(['-', '-'])
})

it('uses the name from the PBX if the gateway has none', () => {
  expect(getAgentFirstAndLastName(AGENT, { id: 1, full_name: 'Maria van der  Berg' })).toEqual({
    firstName: 'Maria',
    lastName: 'van der Berg',
  })
})
