import { act, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AnalyticsTracker } from '@/core/analytics/tracker'
import { mockShell } from '@/core/desktop/mock-shell'
import { checkForUpdates, installAppUpdate } from './update-actions'
import { classifyUpdateError } from './update-errors'
import { getAppUpdateState, useAppUpdateState } from './update-state'
import { watchAppUpdates } from './update-watch'

const track = vi.spyOn(AnalyticsTracker.prototype, 'track')
const NONE = { level: 'none', currentVersion: '1.1.4', revision: 0 }

let stop = () => {}

/** Mocks the shell and subscribes to its update messages. */
function open({ permission = null as object | null, outcome = null as object | null } = {}) {
  const { sendToPage: tell, sent } = mockShell({
    responses: {
      'updates:get-install-permission': permission,
      'updates:get-requirement': NONE,
      'updates:get-last-outcome': outcome,
    },
  })
  stop = watchAppUpdates()
  return { tell, sent }
}

beforeEach(() => {
  vi.useFakeTimers()
  track.mockClear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('tracks an update from the check to the restart, and clears the result "up to date" after a while', async () => {
  const { tell, sent } = open()
  installAppUpdate()
  checkForUpdates()
  tell('update:checking')
  checkForUpdates()
  tell('update:not-available')
  expect(getAppUpdateState()).toMatchObject({ step: 'none', news: 'upToDate', lastCheck: 'succeeded' })
  vi.advanceTimersByTime(7_999)
  expect(getAppUpdateState().news).toBe('upToDate')
  vi.advanceTimersByTime(1)
  expect(getAppUpdateState()).toMatchObject({ news: null, isUpToDate: true })

  tell('update:checking')
  tell('update:available', { version: '1.2.0' })
  tell('update:download-progress', { percent: 40 })
  checkForUpdates()
  installAppUpdate()
  expect(sent).toEqual([['updates:check']])
  tell('update:downloaded', { version: '1.2.0' })
  tell('update:downloaded', { version: '1.3.0' })
  installAppUpdate()
  expect([sent, track.mock.calls]).toEqual([
    [['updates:check'], ['updates:quit-and-install']],
    [
      ['update_offered', { to_version: '1.2.0' }],
      ['update_downloaded', { to_version: '1.2.0' }],
    ],
  ])
  vi.advanceTimersByTime(3 * 60 * 60_000)
  expect(sent).toHaveLength(3)
  expect(getAppUpdateState().step).toBe('downloaded')
})

it('keeps the blocked state until a check succeeds, and the latest requirement', async () => {
  const { tell } = open()
  await act(async () => {})
  tell('update:requirement', { ...NONE, level: 'required', revision: 3 })
  tell('update:requirement', { ...NONE, revision: 2 })
  expect(getAppUpdateState().requirement?.level).toBe('required')
  tell('update:download-progress', { percent: 40 })
  tell('update:blocked', { name: 'Error', message: 'ENOSPC' }, '', 'https://vantri.example/setup.exe')
  tell('update:checking')
  expect(getAppUpdateState()).toMatchObject({ percent: null, blocked: { downloadUrl: expect.any(String) } })
  tell('update:not-available')
  expect(getAppUpdateState().blocked).toBeNull()
  expect(track).toHaveBeenLastCalledWith('update_blocked', { reason: 'disk_full' })
})

it('requests the result of the last update and the install permission at the start', async () => {
  const outcome = { status: 'not_applied', fromVersion: '1.1.4', toVersion: '1.2.0', runningVersion: '1.1.4' }
  open({ permission: { missing: true, helpUrl: 'https://help.vantri.example/' }, outcome })
  await act(async () => {})
  expect(getAppUpdateState()).toMatchObject({
    permissionHelpUrl: 'https://help.vantri.example/',
    permissionAnswers: 0,
    lastInstall: outcome,
  })
  expect(track.mock.calls.map(([event]) => event)).toEqual([
    'update_permission_required',
    'update_not_applied',
  ])
})

const draw = vi.fn()

function Part({ name }: { name: 'percent' | 'version' }) {
  draw(name)
  return useAppUpdateState(state => state[name])
}

it('renders only components that show the progress during a download', () => {
  const { tell } = open()
  render(
    <>
      <Part name="percent" />
      <Part name="version" />
    </>,
  )
  draw.mockClear()
  act(() => tell('update:download-progress', { percent: 41 }))
  expect(screen.getByText('41')).toBeDefined()
  expect(draw.mock.calls).toEqual([['percent']])
})

it.each([
  ['ENOSPC: no room', 'disk_full'],
  ['The code signature timed out', 'signature_rejected'],
  ['C:\\x-updater\\pending\\a.exe', 'apply_blocked'],
  ['sha512 mismatch', 'checksum_mismatch'],
  ['EPERM', 'permission_denied'],
  ['answered 404', 'not_found'],
  ['status 503', 'server_error'],
  ['port 5030 is odd', 'unknown'],
  ['The request timed out', 'network'],
  ['', 'unknown'],
])('classifies the error "%s" as %s', (text, reason) => {
  expect(classifyUpdateError(text)).toBe(reason)
})
