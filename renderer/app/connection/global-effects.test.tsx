import { render } from '@testing-library/react'
import { afterEach, expect, it } from 'vitest'
import { mockShell } from '@/core/desktop/mock-shell'
import { clearMockCalls, mockCalls } from '@/phone/mock-calls'
import { getCalls } from '@/telephony/calls/call-list'
import { GlobalEffects } from './global-effects'

afterEach(clearMockCalls)

it('removes the call of a desk phone when the popup dismisses it, also without a softphone', () => {
  mockCalls({ a: { callSource: 'deskphone' }, b: { callSource: 'deskphone' } })
  const shell = mockShell()
  render(<GlobalEffects />)
  shell.sendToPage('popup-dismiss-call', 'a')
  expect([...getCalls().keys()]).toEqual(['b'])
})
