import { act, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AnalyticsTracker } from '@/core/analytics/tracker'
import { mockShell } from '@/core/desktop/mock-shell'
import { checkForUpdates, installDownloadedUpdate } from './update-actions'
import { classifyUpdateError } from './update-errors'
import { getAppUpdateState, useAppUpdateState } from './update-state'
import { watchAppUpdates } from './update-watch'

const track = vi.spyOn(AnalyticsTracker.prototype, 'track')
const NONE = { level: 'none', currentVersion: '1.1.4', revision: 0 }

let unsubscribe = () => {}

/** Mocks the shell and subscribes to its update messages. */
function watchUpdates({ permission = null as object | null, outcome = null as object | null } = {}) {
  const { sendToPage, sent } = mockShell({
    responses: {
      'updates:get-install-permission': permission,
      'updates:get-requirement': NONE,
      'updates:get-last-outcome': outcome,
    },
  })
  unsubscribe = watchAppUpdates()
  return { sendToPage, sent }
}

beforeEach(() => {
  vi.useFakeTimers()
  track.mockClear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})
afterEach(() => {
  unsubscribe()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('tracks an update from the check to the restart, and clears the result "up to date" after a while', async () => {
  const { sendToPage, sent } = watchUpdates()
  installDownloadedUpdate()
  checkForUpdates()
  sendToPage('update:checking')
  checkForUpdates()
  sendToPage('update:not-available')
  expect(getAppUpdateState()).toMatchObject({ step: 'none', checkResult: 'upToDate', lastCheck: 'succeeded' })
  vi.advanceTimersByTime(7_999)
  expect(getAppUpdateState().checkResult).toBe('upToDate')
  vi.advanceTimersByTime(1)
  expect(getAppUpdateState()).toMatchObject({ checkResult: null, isUpToDate: true })

  sendToPage('update:checking')
  sendToPage('update:available', { version: '1.2.0' })
  sendToPage('update:download-progress', { percent: 40 })
  checkForUpdates()
  installDownloadedUpdate()
  expect(sent).toEqual([['updates:check']])
  sendToPage('update:downloaded', { version: '1.2.0' })
  sendToPage('update:downloaded', { version: '1.3.0' })
  installDownloadedUpdate()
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
  const { sendToPage } = watchUpdates()
  await act(async () => {})
  sendToPage('update:requirement', { ...NONE, level: 'required', revision: 3 })
  sendToPage('update:requirement', { ...NONE, revision: 2 })
  expect(getAppUpdateState().requirement?.level).toBe('required')
  sendToPage('update:download-progress', { percent: 40 })
  sendToPage('update:blocked', { name: 'Error', message: 'ENOSPC' }, '', 'https://vantri.example/setup.exe')
  sendToPage('update:checking')
  expect(getAppUpdateState()).toMatchObject({ percent: null, blocked: { downloadUrl: expect.any(String) } })
  sendToPage('update:not-available')
  expect(getAppUpdateState().blocked).toBeNull()
  expect(track).toHaveBeenLastCalledWith('update_blocked', { reason: 'disk_full' })
})

it('requests the result of the last update and the install permission at the start', async () => {
  const outcome = { status: 'not_applied', fromVersion: '1.1.4', toVersion: '1.2.0', runningVersion: '1.1.4' }
  watchUpdates({ permission: { missing: true, helpUrl: 'https://help.vantri.example/' }, outcome })
  await act(async () => {})
  expect(getAppUpdateState()).toMatchObject({
    permissionHelpUrl: 'https://help.vantri.example/',
    permissionReports: 0,
    lastInstall: outcome,
  })
  expect(track.mock.calls.map(([event]) => event)).toEqual([
    'update_permission_required',
    'update_not_applied',
  ])
})

const onRender = vi.fn()

function Part({ name }: { name: 'percent' | 'version' }) {
  onRender(name)
  return useAppUpdateState(state => state[name])
}

it('renders only components that show the progress during a download', () => {
  const { sendToPage } = watchUpdates()
  render(
    <>
      <Part name="percent" />
      <Part name="version" />
    </>,
  )
  onRender.mockClear()
  act(() => sendToPage('update:download-progress', { percent: 41 }))
  expect(screen.getByText('41')).toBeDefined()
  expect(onRender.mock.calls).toEqual([['percent']])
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
