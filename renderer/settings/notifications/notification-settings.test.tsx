import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { mockShell } from '@/core/desktop/mock-shell'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { callPopSettingAtom, patientInfoButtonBehaviorAtom } from '@/core/settings/call-popup'
import { NotificationSettings } from './notification-settings'

const store = getDefaultStore()
const toggleSetting = (name: string | RegExp) => userEvent.click(screen.getByRole('switch', { name }))
const queryAnswerSetting = () =>
  screen.queryByRole('switch', { name: 'Answer call when opening Patient Info' })

function renderSettings(deep_link_pattern: string) {
  store.set(userSessionDataAtom, { pbxId: 7, pbx: { partner: { deep_link_pattern } } } as never)
  render(<NotificationSettings />)
}

beforeEach(() => {
  mockShell()
  store.set(callPopSettingAtom, { callPopEnabled: true })
})
afterEach(() => void vi.unstubAllGlobals())

it('lets the button for patient info answer the call, and hides this setting without the popup', async () => {
  renderSettings('https://records.example/@@contactId')
  await toggleSetting('Answer call when opening Patient Info')
  expect(store.get(patientInfoButtonBehaviorAtom)).toBe('answer-then-deeplink')
  await toggleSetting('Answer call when opening Patient Info')
  expect(store.get(patientInfoButtonBehaviorAtom)).toBe('deeplink-only')
  await toggleSetting(/^Try out our new notification window/)
  expect(queryAnswerSetting()).toBeNull()
})

it('hides the setting if the practice has no URL for patient records', () => {
  renderSettings(' ')
  expect(screen.getByRole('radiogroup', { name: 'Popup Window Position' })).toBeTruthy()
  expect(queryAnswerSetting()).toBeNull()
})

it('asks for the permission for notifications, and says that they are blocked only if the user has refused', async () => {
  const state: { permission: NotificationPermission } = { permission: 'default' }
  const requestPermission = async () => {
    state.permission = 'denied'
    return state.permission
  }
  vi.unstubAllGlobals()
  vi.stubGlobal('Notification', Object.assign(state, { requestPermission }))
  render(<NotificationSettings />)
  const blocked = /^You've blocked notifications/
  expect(screen.queryByText(blocked)).toBeNull()
  await userEvent.click(screen.getByRole('button', { name: 'Enable Notifications!' }))
  await screen.findByText(blocked)
  expect(screen.queryByRole('button', { name: 'Enable Notifications!' })).toBeNull()
})
