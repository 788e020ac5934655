/*
 * Filters every call result, so another value that counts as missed would fail here until it is
 * listed.
 */
import { expect, it } from 'vitest'
import { CallResult, isMissedCallResult } from './call-records'

it('counts rejected calls and voicemails as missed', () => {
  expect(Object.values(CallResult).filter(isMissedCallResult)).toEqual(['rejected', 'voicemail'])
})
