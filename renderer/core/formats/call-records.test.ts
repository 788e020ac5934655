import { expect, it } from 'vitest'
import { CallResult, isMissedResult } from './call-records'

it('counts a call as missed when nobody took it', () => {
  expect(Object.values(CallResult).filter(isMissedResult)).toEqual(['rejected', 'voicemail'])
})
