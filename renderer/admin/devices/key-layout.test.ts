import { expect, it } from 'vitest'
import type { DeviceButton } from '@/core/service/devices'
import { cleanUpPhoneKeyExtensions, type PhoneKey, toDeviceButtons, toPhoneKeys } from './key-layout'

const key = (position: number, functionName: string, rest: Partial<PhoneKey> = {}): PhoneKey => ({
  type: 'LineButton',
  display_count: position,
  button_function: functionName,
  ...rest,
})
const sidecarKey = (position: number, functionName: string, rest: Partial<PhoneKey> = {}): PhoneKey => ({
  ...key(position, functionName, rest),
  type: 'SidecarButton',
})

it('sends only complete keys, each with its extension', () => {
  const keys = [
    key(1, 'line', { extension: 8, button_label: ' Line 1 ' }),
    key(2, 'rollover'),
    key(3, 'dtmf', { speed_dial_value: ' *77 ', extension: 9 }),
    key(4, 'speed_dial', { speed_dial_value: ' ' }),
    key(5, 'parking_slot', { button_value: '5901' }),
    key(6, 'presence'),
    key(7, ' '),
    // A function of a newer version.
    key(8, 'hologram', { button_value: 'blue' }),
    // Older phones store this name for "presence".
    key(9, 'BLF', { extension: 9 }),
  ]
  expect(toDeviceButtons(keys, { primaryExtensionId: 7 })).toMatchObject([
    { display_count: 1, extension: 7, button_value: '7', button_label: 'Line 1' },
    { display_count: 2, extension: 7, button_value: '7' },
    { display_count: 3, extension: 9, button_value: '*77', speed_dial_value: '*77' },
    { display_count: 5, extension: 7, button_value: '5901', slot_number: 5901 },
    { display_count: 8, extension: 7, button_value: 'blue', button_function: 'hologram' },
    { display_count: 9, extension: 9, button_value: '9', button_function: 'presence' },
  ])
})

it.each([
  ['neither line nor primary extension', [key(2, 'presence', { extension: 9 })], {}, [2]],
  ['a primary extension', [key(2, 'rollover')], { primaryExtensionId: 7 }, [1, 2]],
  [
    'a limit',
    [key(1, 'line'), key(7, 'rollover'), sidecarKey(7, 'rollover')],
    { primaryExtensionId: 7, maxLineKeys: 6 },
    [1, 7],
  ],
  [
    'no sidecar',
    [key(1, 'line'), sidecarKey(1, 'rollover')],
    { primaryExtensionId: 7, includesSidecar: false },
    [1],
  ],
  ['a limit of 0', [key(1, 'line'), key(9, 'rollover')], { primaryExtensionId: 7, maxLineKeys: 0 }, [1, 9]],
])('keeps the right keys for a phone with %s', (_what, keys, options, positions) => {
  const buttons = toDeviceButtons(keys, { ...options, beginsWithLine: true })
  expect(buttons.map(({ display_count }) => display_count)).toEqual(positions)
})

it('finds the extensions of keys by either field, and leaves out deleted ones', () => {
  const stored = [
    key(2, 'BLF', { button_value: '9' }),
    key(3, 'presence', { extension: null, button_value: '8' }),
    key(4, 'rollover', { extension: 8, button_value: '8' }),
    key(5, 'parking_slot', { extension: 8, button_value: '5901' }),
    key(6, 'speed_dial', { button_value: '8', speed_dial_value: '8' }),
  ] as DeviceButton[]
  const keys = toPhoneKeys({ buttons: stored, primary_extension: null })
  expect(keys.map(({ extension }) => extension)).toEqual([9, 8, 8, 8, null])
  const withoutDeleted = cleanUpPhoneKeyExtensions(keys, new Set([8]))
  expect(withoutDeleted.map(({ extension, button_value }) => [extension, button_value])).toEqual([
    [9, '9'],
    [null, null],
    [null, null],
    [null, '5901'],
    [null, '8'],
  ])
})

it('moves keys that dial, park or roll over on the line of the phone to its new line', () => {
  const buttons = [
    key(1, 'line', { extension: 7, button_value: '7' }),
    key(2, 'rollover', { extension: 7, button_value: '7' }),
    key(3, 'rollover', { button_value: '7' }),
    key(4, 'speed_dial', { extension: 7, button_value: '911', speed_dial_value: '911' }),
    key(5, 'parking_slot', { extension: 7, button_value: '5901' }),
    key(6, 'rollover', { extension: 9, button_value: '9' }),
    key(7, 'presence', { extension: 7, button_value: '7' }),
  ] as DeviceButton[]
  const keys = toPhoneKeys({ buttons, primary_extension: { id: 7, number: '201' } })
  const moved = toDeviceButtons(keys, { primaryExtensionId: 8 })
  expect(moved.map(({ extension, button_value }) => `${extension} ${button_value}`)).toEqual([
    '8 8',
    '8 8',
    '8 8',
    '8 911',
    '8 5901',
    '9 9',
    '7 7',
  ])
})

it('keeps speed dials and parking keys whose target is stored in only one field', () => {
  const buttons = [
    key(2, 'speed_dial', { extension: 7, button_value: '5551234' }),
    key(3, 'dtmf', { button_value: '*20', speed_dial_value: '' }),
    key(4, 'parking_slot', { extension: 7, slot_number: 5901 }),
  ] as DeviceButton[]
  const keys = toPhoneKeys({ buttons, primary_extension: { id: 7, number: '201' } })
  expect(toDeviceButtons(keys, { primaryExtensionId: 7 })).toMatchObject([
    { display_count: 2, extension: 7, button_value: '5551234', speed_dial_value: '5551234' },
    { display_count: 3, extension: 7, button_value: '*20', speed_dial_value: '*20' },
    { display_count: 4, extension: 7, button_value: '5901', slot_number: 5901 },
  ])
})
