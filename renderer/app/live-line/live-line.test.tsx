import { render } from '@testing-library/react'
import { afterEach, expect, it } from 'vitest'
import { playShell } from '@/core/desktop/play-shell'
import { clearCalls, playCalls } from '@/phone/play-calls'
import { getCalls } from '@/telephony/calls/call-list'
import { LiveLine } from './live-line'

afterEach(clearCalls)

it('removes the call of a desk phone when the popup dismisses it, also without a softphone', () => {
  playCalls({ a: { callSource: 'deskphone' }, b: { callSource: 'deskphone' } })
  const shell = playShell()
  render(<LiveLine />)
  shell.tell('popup-dismiss-call', 'a')
  expect([...getCalls().keys()]).toEqual(['b'])
})
