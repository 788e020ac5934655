import { act, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AnalyticsTracker } from '@/core/analytics/tracker'
import { mockShell } from '@/core/desktop/mock-shell'
import { Logger } from '@/core/logging/logger'
import { protectUnsavedWork } from '@/core/session/unsaved-work'
import { changeAppUpdateState } from '@/core/updates/update-state'
import { removeCall, upsertCall } from '@/telephony/calls/call-list'
import { UpdateRequirementGate } from './update-requirement-gate'
// Loaded in advance, so that the tests don't wait for it.
import './update-watch'

const track = vi.spyOn(AnalyticsTracker.prototype, 'track')
const REQUIREMENT = {
  level: 'required',
  currentVersion: '1.1.4',
  recommendedVersion: null,
  minimumVersion: '1.2.0',
  requiredBy: null,
  downloadUrl: 'https://vantri.example/setup.exe',
  revision: 1,
}

beforeEach(() => {
  track.mockClear()
  changeAppUpdateState({ requirement: null })
  vi.spyOn(Logger.prototype, 'info').mockImplementation(() => {})
  vi.spyOn(Logger.prototype, 'warn').mockImplementation(() => {})
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new Error('offline')))
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

async function renderGate(requirement: object) {
  const variables: Record<string, unknown> = { CallList: ['a call'], SipConnected: true }
  const shell = mockShell({ variables, responses: { 'updates:get-requirement': requirement } })
  const page = render(<UpdateRequirementGate>The app</UpdateRequirementGate>)
  await act(async () => {})
  return { ...shell, ...page, variables }
}

const getTitle = () => screen.queryByRole('heading', { name: 'Update required' })

it('replaces the app only after the last call and without unsaved work, and restores it', async () => {
  const stopProtection = protectUnsavedWork()
  const call = { isOnHold: false, isMuted: false, callSource: 'softphone', direction: 'inbound' } as const
  upsertCall({ ...call, callUuid: 'a', status: 'CONNECTED', number: '1', name: null, startTime: null })
  const { sendToPage, sent, variables } = await renderGate(REQUIREMENT)
  expect([screen.queryByText('The app') !== null, getTitle(), sent]).toEqual([true, null, []])

  await act(async () => removeCall('a'))
  expect([screen.queryByText('The app') !== null, getTitle(), sent]).toEqual([true, null, []])
  await act(async () => stopProtection())
  expect(screen.queryByText('The app')).toBeNull()
  expect(document.activeElement).toBe(getTitle())
  expect(variables).toEqual({
    CallList: [],
    ActiveCallUuid: null,
    PendingInvitationUuid: null,
    SipConnected: false,
  })
  const names = sent.map(([name]) => name)
  expect(names.sort()).toEqual(['hide-popup-window', 'required-update-alert', 'updates:check'])

  for (const [revision, level] of [
    [2, 'none'],
    [3, 'required'],
    [4, 'none'],
  ]) {
    await act(async () => sendToPage('update:requirement', { ...REQUIREMENT, level, revision }))
    expect(getTitle() === null).toBe(level === 'none')
  }
  expect(screen.getByText('The app')).toBeDefined()
  expect(track.mock.calls.map(([event]) => event)).toEqual(['update_required_shown'])
})

it('offers the installer after two minutes without progress', async () => {
  vi.useFakeTimers()
  const { sendToPage, sent } = await renderGate({ ...REQUIREMENT, revision: 5 })
  const getCopyButton = () => screen.queryByRole('button', { name: 'Copy download link' })
  for (const percent of [10, 20, 30]) {
    act(() => sendToPage('update:download-progress', { percent }))
    act(() => void vi.advanceTimersByTime(119_000))
    expect(getCopyButton()).toBeNull()
  }
  expect(screen.getByRole('progressbar', { name: 'Update download progress' })).toBeDefined()
  act(() => void vi.advanceTimersByTime(1_000))
  expect(getCopyButton()).not.toBeNull()
  act(() => sendToPage('update:error', { name: 'Error', message: 'ENOSPC' }, ''))
  const countChecks = () => sent.filter(([name]) => name === 'updates:check').length
  act(() => void vi.advanceTimersByTime(31 * 60_000))
  expect(countChecks()).toBe(3)
  act(() => sendToPage('update:downloaded', { version: '1.2.0' }))
  act(() => void vi.advanceTimersByTime(60 * 60_000))
  expect(countChecks()).toBe(3)
})

it('tracks a finished update once, when the new version starts', async () => {
  localStorage.setItem('requiredUpdateShown', '{"fromVersion":"1.1.4","minimumVersion":"1.2.0"}')
  await renderGate({ ...REQUIREMENT, level: 'none', currentVersion: '1.2.0', revision: 6 })
  const versions = { previous_version: '1.1.4', current_version: '1.2.0', minimum_version: '1.2.0' }
  expect(track.mock.calls).toEqual([['update_required_completed', versions]])
  expect(localStorage.getItem('requiredUpdateShown')).toBeNull()
})
