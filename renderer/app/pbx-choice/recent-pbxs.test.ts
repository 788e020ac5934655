/*
 * Checks the list of recent PBXs through the two functions that read and extend it: its order and
 * length, its separation by user and environment, and its recovery from unusable stored text.
 * Signing in means setting a token directly, so a test can change the user in one step.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { setApiEnvironment } from '@/core/platform/environment'
import { setAppSessionJwts } from '@/core/session/auth-state'
import { getRecentPbxs, recordRecentPbx } from './recent-pbxs'

function signIn(id: number) {
  // A JWT carries its data in the middle part, so the other two can stay empty.
  setAppSessionJwts({ access_token: `.${btoa(JSON.stringify({ id }))}.`, refresh_token: 'r' })
}

afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  setAppSessionJwts(undefined)
})

it('stores the ten most recent PBXs, each once', () => {
  vi.useFakeTimers()
  signIn(1)
  for (const id of [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 3, 11]) {
    // The fake clock stands still, so it is moved on to give each entry its own time. PBX 3 comes
    // twice and moves forward; 11 then pushes out 1.
    vi.advanceTimersByTime(1)
    recordRecentPbx({ id, name: `PBX ${id}` })
  }
  expect(getRecentPbxs().map(pbx => pbx.id)).toEqual([11, 3, 10, 9, 8, 7, 6, 5, 4, 2])
})

it('stores a list for each user and environment, and none without a user', () => {
  localStorage.setItem('recent-pbxs', '[{"id":9,"name":"Old list","lastUsed":1}]')
  recordRecentPbx({ id: 1, name: 'Main Street' })
  expect(getRecentPbxs()).toEqual([])
  expect(localStorage.length).toBe(0)

  signIn(1)
  recordRecentPbx({ id: 7, name: 'Anna’s' })
  signIn(2)
  expect(getRecentPbxs()).toEqual([])
  signIn(1)
  setApiEnvironment('staging')
  expect(getRecentPbxs()).toEqual([])
  setApiEnvironment('production')
  expect(getRecentPbxs()).toHaveLength(1)
})

it.each(['{"id":1}', 'nonsense'])('reads %s as an empty list and replaces it', stored => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  signIn(1)
  localStorage.setItem('recent-pbxs:production:1', stored)
  expect(getRecentPbxs()).toEqual([])
  recordRecentPbx({ id: 7, name: 'Main Street' })
  expect(getRecentPbxs()).toHaveLength(1)
})
