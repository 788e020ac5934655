/*
 * Runs every status through `isCallUnanswered`; the expected list follows the declaration order.
 */
import { expect, it } from 'vitest'
import { CallStatus, isCallUnanswered } from './call-status'

it('counts a call as unanswered until it is connected', () => {
  expect(Object.values(CallStatus).filter(isCallUnanswered)).toEqual(['INITIAL', 'CONNECTING', 'RINGING'])
})
