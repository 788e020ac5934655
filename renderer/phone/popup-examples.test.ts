import { expect, it } from 'vitest'
import { isSharedValue } from '../../bridge/shared-variables'
import { POPUP_EXAMPLE_CALLS, POPUP_EXAMPLE_MESSAGES } from './popup-examples'

it('are such as the shell takes, and so bring up the popup', () => {
  expect(isSharedValue('CallList', POPUP_EXAMPLE_CALLS)).toBe(true)
  expect(isSharedValue('MessageQueue', POPUP_EXAMPLE_MESSAGES)).toBe(true)
  expect(POPUP_EXAMPLE_CALLS.map(call => `${call.direction} ${call.status} ${call.isExample}`)).toEqual([
    'inbound CONNECTED true',
    'inbound RINGING true',
  ])
})
