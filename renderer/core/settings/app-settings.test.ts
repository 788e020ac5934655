/*
 * Drives the settings hooks and atoms together with the session, and checks both what they return
 * and what ends up in `localStorage`. The session supplies the user, the line and the agent
 * statuses, so several tests change it between steps to see the settings react. Many settings
 * share one stored entry, while those of a PBX and the speed dials have their own.
 */
import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { beforeEach, expect, it } from 'vitest'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { isAgentModeAtom } from './agent-mode'
import { useAppSettings, useIsWebPhoneSetUp } from './app-settings'
import { callPopupSettingsAtom } from './call-popup'
import { doNotDisturbEndAtom } from './do-not-disturb'
import { ClickToCallMode, Ringtone, switchSettingsToUser, useAppSetting } from './stored-settings'
import { updateTrackedLineDetails } from './tracked-lines-and-lots'

const store = getDefaultStore()
const line = { id: 31, uuid: 'e-31', number: '101', name: 'Anna', type: 'ExtensionLine' }
const getStoredEntry = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')

// An object replaces the whole session, so a line that one test has added is gone in the next.
beforeEach(() => store.set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: 12 } }))

it('adds missing settings to a stored entry, and keeps unknown ones of a newer version', () => {
  const stored = { webPhone: { ringtone: 'silent', volume: 3 }, theme: { name: 'dusk' } }
  localStorage.setItem('app-settings', JSON.stringify(stored))
  const { settings } = renderHook(() => useAppSettings()).result.current
  expect(settings).toMatchObject({
    ...stored,
    fax: { includeCoverPage: false },
    popup: { position: 'topRight' },
  })
  // The stored `webPhone` group lacks this setting, so defaults must be filled in within groups
  // too.
  expect(settings.webPhone.hasCallWaiting).toBe(true)
  // These two have their own entries, `pbx-app-settings` and `speedDial`.
  const { pbx, speedDial, ...storedSettings } = settings
  expect(getStoredEntry('app-settings')).toEqual(storedSettings)
})

it('renders only components that read the changed setting', () => {
  const { result } = renderHook(() => useAppSettings())
  let renderCount = 0
  const position = renderHook(() => {
    renderCount++
    return useAppSetting(settings => settings.popup.position)
  })
  act(() => result.current.setRingtone(Ringtone.SILENT))
  act(() => result.current.setClickToCallMode(ClickToCallMode.CLICK_TO_CALL))
  const before = result.current
  act(() => result.current.setRingtone(Ringtone.SILENT))
  // The count is still 1 from mounting, as none of the three calls touched the popup position.
  expect([renderCount, result.current]).toEqual([1, before])
  act(() => result.current.setPopupPosition('bottomLeft'))
  expect([renderCount, position.result.current]).toEqual([2, 'bottomLeft'])
  expect(getStoredEntry('app-settings')).toMatchObject({
    clickToCall: { clickToCallMode: 'ClickToCall', shouldAutoAnswer: false },
    webPhone: { ringtone: 'silent' },
    popup: { position: 'bottomLeft' },
  })
})

it('requires a line for the web phone', () => {
  const { result } = renderHook(() => useAppSettings())
  const canUseWebPhone = renderHook(() => useIsWebPhoneSetUp()).result
  act(() => result.current.setWebPhoneEnabled(true))
  expect([result.current.canUseWebPhone, canUseWebPhone.current]).toEqual([false, false])
  // Only the session changes here. The phone was already turned on, so the line is all that was
  // missing.
  act(() => store.set(userSessionDataAtom, session => ({ ...session, currentUserExtension: line })))
  expect([result.current.canUseWebPhone, canUseWebPhone.current]).toEqual([true, true])
})

it('creates two parking lots for each PBX, and sorts parking lots and extensions', () => {
  const { result } = renderHook(() => useAppSettings(7))
  const labels = () => result.current.settings.pbx.parkingLots.map(lot => lot.label)
  expect(labels()).toEqual(['Parking 1', 'Parking 2'])
  // The entry is JSON text inside JSON, so it is parsed twice. The map is stored as pairs of PBX
  // id and settings.
  expect(JSON.parse(getStoredEntry('pbx-app-settings'))).toEqual({
    dataType: 'Map',
    value: [[7, result.current.settings.pbx]],
  })

  act(() =>
    result.current.addParkingLot({ id: 3, label: 'Élan', defaultLabel: 'Park 3', targetNumber: '5903' }),
  )
  act(() => result.current.removeParkingLot(1))
  act(() => result.current.addTrackedExtension({ id: 9, name: 'Zoe' }))
  act(() => result.current.addTrackedExtension({ id: 8, name: 'amir' }))
  // Comparing character codes would put `É` after `P` and `Z` before `a`, so the expected orders
  // need a comparison by language rules.
  expect(labels()).toEqual(['Élan', 'Parking 2'])
  expect(result.current.settings.pbx.extensions.map(extension => extension.name)).toEqual(['amir', 'Zoe'])
  act(() => updateTrackedLineDetails(7, [line, { id: 9, name: 'Aki', number: '109' }]))
  expect(result.current.settings.pbx.extensions).toEqual([
    { id: 9, name: 'Aki', number: '109' },
    { id: 8, name: 'amir' },
  ])

  // The session has PBX 7, but this hook got no id. It shows no lots, and its removal must not
  // reach those of PBX 7.
  const withoutPbx = renderHook(() => useAppSettings()).result
  act(() => withoutPbx.current.removeParkingLot(3))
  expect([withoutPbx.current.settings.pbx.parkingLots, labels()]).toEqual([[], ['Élan', 'Parking 2']])
})

it('stores the settings of each user, and keeps the current ones for the first', () => {
  const { result } = renderHook(() => useAppSettings())
  const ringtone = () => result.current.settings.webPhone.ringtone
  act(() => result.current.setRingtone(Ringtone.SILENT))
  act(() => result.current.setDoNotDisturb(0))
  const defaultPopup = store.get(callPopupSettingsAtom)
  const popup = { callPop: { callPopEnabled: true }, patientInfoButton: 'answer-then-deeplink' } as const
  store.set(callPopupSettingsAtom, popup)
  act(() => switchSettingsToUser('12'))
  expect(ringtone()).toBe('silent')
  // User 13 has nothing stored yet and must get the defaults, not the settings of user 12.
  act(() => switchSettingsToUser('13'))
  expect(store.get(callPopupSettingsAtom)).toEqual(defaultPopup)
  expect(result.current.settings.webPhone).toMatchObject({ ringtone: 'default', isEnabled: false })
  expect(result.current.settings.webPhone.doNotDisturbTimestamp).toBeUndefined()
  act(() => result.current.setWebPhoneEnabled(true))
  act(() => switchSettingsToUser('12'))
  // `setDoNotDisturb(0)` is stored as null, unlike the undefined of a user who never set it.
  expect(result.current.settings.webPhone).toMatchObject({ ringtone: 'silent', doNotDisturbTimestamp: null })
  expect(store.get(callPopupSettingsAtom)).toEqual(popup)
  act(() => switchSettingsToUser('13'))
  expect(result.current.settings.webPhone).toMatchObject({ ringtone: 'default', isEnabled: true })
})

it('stores speed dials separately for each user', () => {
  const { result } = renderHook(() => useAppSettings())
  const speedDials = () => [...result.current.settings.speedDial.values()]
  act(() => result.current.updateSpeedDial('Lab', '+15550100111'))
  // The same label without an id adds a second entry. With an id, as below, the entry is changed
  // in place.
  act(() => result.current.updateSpeedDial('Lab', '+15550100222'))
  const [first, second] = speedDials()
  if (!first || !second) throw new Error('Both must be there.')
  act(() => result.current.updateSpeedDial('X-ray', '+15550100333', first.id))
  act(() => result.current.removeSpeedDial(second.id))
  expect(speedDials()).toEqual([{ id: first.id, label: 'X-ray', number: '+15550100333' }])

  act(() => store.set(userSessionDataAtom, { pbxId: 7, sessionUser: { id: 13 } }))
  expect(speedDials()).toEqual([])
  // Without a user there is no key to store under, so this speed dial is dropped.
  act(() => store.set(userSessionDataAtom, { pbxId: 7 }))
  act(() => result.current.updateSpeedDial('Lab', '+15550100111'))
  // The outer keys are user ids. User 13 has only read the list and so has no entry.
  expect(JSON.parse(getStoredEntry('speedDial'))).toEqual({
    12: { dataType: 'Map', value: [[first.id, { id: first.id, label: 'X-ray', number: '+15550100333' }]] },
  })
})

it('applies agent mode only on a PBX with agent statuses, and do-not-disturb only elsewhere', () => {
  store.set(userSessionDataAtom, { pbxId: 7, agentStatusesEnabled: true, currentUserExtension: line })
  const { result } = renderHook(() => useAppSettings())
  act(() => result.current.setWebPhoneEnabled(true))
  act(() => result.current.setDoNotDisturb(0))
  act(() => result.current.setCallCenterAgentEnabled(true))
  const getModes = () => [store.get(isAgentModeAtom), store.get(doNotDisturbEndAtom)]
  // Agent mode hides the stored do-not-disturb, which shows again as null on PBX 8.
  expect(getModes()).toEqual([true, undefined])
  store.set(userSessionDataAtom, { pbxId: 8, agentStatusesEnabled: false, currentUserExtension: line })
  expect(getModes()).toEqual([false, null])
  // Going back needs no setter: both choices were kept, and the session decides which one applies.
  store.set(userSessionDataAtom, { pbxId: 7, agentStatusesEnabled: true, currentUserExtension: line })
  expect(getModes()).toEqual([true, undefined])
})
