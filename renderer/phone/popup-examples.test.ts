import { expect, it } from 'vitest'
import { isSharedVariableValue } from '../../bridge/shared-variables'
import { POPUP_EXAMPLE_CALLS, POPUP_EXAMPLE_MESSAGES } from './popup-examples'

it('pass the checks of the shell, so that they open the popup', () => {
  expect(isSharedVariableValue('CallList', POPUP_EXAMPLE_CALLS)).toBe(true)
  expect(isSharedVariableValue('MessageQueue', POPUP_EXAMPLE_MESSAGES)).toBe(true)
  expect(POPUP_EXAMPLE_CALLS.map(call => `${call.direction} ${call.status} ${call.isExample}`)).toEqual([
    'inbound CONNECTED true',
    'inbound RINGING true',
  ])
})
