import { systemPreferences } from 'electron'
import { expect, it, vi } from 'vitest'
import { requestMicrophonePermission } from './microphone'

vi.mock('electron', () => ({ systemPreferences: {} }))
vi.mock('./log')

it.each([
  ['a Mac that has granted it', { getMediaAccessStatus: () => 'granted' }, true],
  [
    'a Mac whose user agrees',
    { getMediaAccessStatus: () => 'not-determined', askForMediaAccess: async () => true },
    true,
  ],
  [
    'a Mac whose user refuses',
    { getMediaAccessStatus: () => 'denied', askForMediaAccess: async () => false },
    false,
  ],
  ['Windows, before anybody was asked', { getMediaAccessStatus: () => 'not-determined' }, true],
  ['Windows with the microphone switched off', { getMediaAccessStatus: () => 'denied' }, false],
  ['Linux', {}, true],
])('knows whether it has the microphone on %s', async (_where, offered, isGranted) => {
  for (const name of Object.keys(systemPreferences)) Reflect.deleteProperty(systemPreferences, name)
  Object.assign(systemPreferences, offered)
  expect(await requestMicrophonePermission()).toBe(isGranted)
})
