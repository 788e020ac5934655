import { act, render } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it } from 'vitest'
import { mockShell } from '@/core/desktop/mock-shell'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import {
  appSettingsAtom,
  changeAppSettings,
  Ringtone,
  switchSettingsToUser,
} from '@/core/settings/stored-settings'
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

it('keeps the settings of a user who has been signed in since before the last update', () => {
  const store = getDefaultStore()
  store.set(userSessionDataAtom, { sessionUser: { id: 12 } })
  changeAppSettings('webPhone', { ringtone: Ringtone.SILENT })
  render(<GlobalEffects />)
  const getRingtoneOf = (userId: string) => {
    switchSettingsToUser(userId)
    return store.get(appSettingsAtom).webPhone.ringtone
  }
  expect(['13', '12'].map(getRingtoneOf)).toEqual([Ringtone.DEFAULT, Ringtone.SILENT])
})

it('moves the popup to the corner that each user has selected', () => {
  switchSettingsToUser('12')
  const shell = mockShell()
  render(<GlobalEffects />)
  act(() => changeAppSettings('popup', { position: 'bottomLeft' }))
  act(() => switchSettingsToUser('13'))
  act(() => switchSettingsToUser('12'))
  const positions = shell.sent.filter(([name]) => name === 'set-popup-position').map(([, corner]) => corner)
  expect(positions).toEqual(['topRight', 'bottomLeft', 'topRight', 'bottomLeft'])
})
