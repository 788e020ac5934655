/*
 * Runs `requestMicrophonePermission` against imitations of the operating systems. Each case
 * supplies just the functions of `systemPreferences` that its system has, since the code decides
 * by their presence.
 */
import { systemPreferences } from 'electron'
import { expect, it, vi } from 'vitest'
import { requestMicrophonePermission } from './microphone'

vi.mock('electron', () => ({ systemPreferences: {} }))
vi.mock('./log')

it.each([
  ['macOS, granted before', { getMediaAccessStatus: () => 'granted' }, true],
  [
    'macOS, when the user allows it',
    { getMediaAccessStatus: () => 'not-determined', askForMediaAccess: async () => true },
    true,
  ],
  [
    'macOS, when the user denies it',
    { getMediaAccessStatus: () => 'denied', askForMediaAccess: async () => false },
    false,
  ],
  ['Windows, before the user was asked', { getMediaAccessStatus: () => 'not-determined' }, true],
  ['Windows, denied in the settings', { getMediaAccessStatus: () => 'denied' }, false],
  ['Linux', {}, true],
])('requests the microphone on %s', async (_where, mockedFunctions, isGranted) => {
  // The cases share this object. A leftover `askForMediaAccess` from the macOS denial would turn
  // the next case, Windows before the question, from true into false.
  for (const name of Object.keys(systemPreferences)) Reflect.deleteProperty(systemPreferences, name)
  Object.assign(systemPreferences, mockedFunctions)
  expect(await requestMicrophonePermission()).toBe(isGranted)
})
