import { expect, it } from 'vitest'
import { CallResult, isMissedResult } from './call-records'

it('counts rejected calls and voicemails as missed', () => {
  expect(Object.values(CallResult).filter(isMissedResult)).toEqual(['rejected', 'voicemail'])
})
