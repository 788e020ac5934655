/*
 * Tests how stored keys become an editable layout, how a key changes its function, and which
 * errors a layout has. The helpers build stored keys, turn them into a layout whose primary line
 * is 5, and change functions the way the table row does. Results are compared either as drafts, or
 * as stored keys after conversion back.
 */
import { expect, it } from 'vitest'
import type { PhoneKey } from '../key-layout'
import {
  changePhoneKeyFunction,
  type PhoneKeyDraft,
  type PhoneKeyExtension,
  setPhoneKeyParkingSlot,
  toPhoneKey,
  toPhoneKeyDraft,
} from './key-draft'
import {
  findParkingSlotsOfOtherKeys,
  findPhoneKeyLayoutErrors,
  getPhoneKeyErrorKind,
  hasTooManyLineKeys,
  type PhoneKeyLayout,
  replacePhoneKey,
  toPhoneKeyLayout,
} from './phone-key-layout'

/**
 * The only extension that keys can watch in these tests.
 */
const ANNA: PhoneKeyExtension = { id: 7, number: '201', name: 'Anna' }

function createKey(position: number, name: string, overrides: Partial<PhoneKey> = {}): PhoneKey {
  return { type: 'LineButton', display_count: position, button_function: name, ...overrides }
}

function createLayout(buttons: PhoneKey[], lineCount = 4, sidecarCount = 0): PhoneKeyLayout {
  return toPhoneKeyLayout(buttons, { lineCount, sidecarCount, primaryExtensionId: 5 })
}

/**
 * Positions count from 1. The given layout is not modified, so a test can start from the same one
 * several times.
 */
function changeFunction(layout: PhoneKeyLayout, position: number, name: string): PhoneKeyLayout {
  const key = layout.LineButton[position - 1]
  if (!key) throw new Error(`There is no key ${position}.`)
  return replacePhoneKey(
    layout,
    changePhoneKeyFunction(key, name, {
      watchable: [ANNA],
      usedSlots: findParkingSlotsOfOtherKeys(layout, key),
    }),
  )
}

const toPhoneKeys = (layout: PhoneKeyLayout) => layout.LineButton.map(toPhoneKey)

/**
 * Leaves out empty fields, so "presence | 12" also proves that label, value and number are empty.
 */
function formatKey({ function: name, extensionId, label, value, number }: PhoneKeyDraft): string {
  return [name, extensionId, label, value, number].filter(Boolean).join(' | ')
}

it('reads keys with current and older names of their functions', () => {
  // Each key is converted on its own, so it doesn't matter that they share position 2.
  const formatKeys = (buttons: PhoneKey[]) => buttons.map(button => formatKey(toPhoneKeyDraft(button)))
  expect(
    formatKeys([
      createKey(2, ' BLF-Presence ', { extension: 12 }),
      createKey(2, 'shared voicemail box', { extension: 9 }),
      createKey(2, 'N-A'),
      createKey(2, 'speed_dial', { speed_dial_value: '*10', button_label: 'Login Q' }),
      createKey(2, 'dtmf', { speed_dial_value: '*20' }),
      createKey(2, 'speed_dial', { speed_dial_value: '*10', button_label: 'Morning' }),
    ]),
  ).toEqual([
    'presence | 12',
    'voicemail | 9',
    '',
    'speed_dial__star10 | Login Q | *10',
    // Sends tones during a call, unlike the preset with this number.
    'dtmf | *20',
    'speed_dial | Morning | *10',
  ])
})

it('sets suitable values for the new function of a key', () => {
  // 5910 lies within the range of parking slots too, which makes it ambiguous on purpose.
  const rollover = createLayout([createKey(2, 'rollover', { extension: 5910, button_value: '5910' })])
  const formatAfterChange = (layout: PhoneKeyLayout, name: string) => {
    const key = changeFunction(layout, 2, name).LineButton[1]
    return key && formatKey(key)
  }
  // 5910 is the id of a line, so it must not be kept as the parking slot.
  expect(formatAfterChange(rollover, 'parking_slot')).toBe('parking_slot | P1 | 5901')
  // The extension is kept for a line, but the old value is not.
  expect(formatAfterChange(rollover, 'line')).toBe('line | 5910 | Line 2')
  // 5910 is not watchable, so the key gets Anna.
  expect(formatAfterChange(rollover, 'presence')).toBe('presence | 7 | Anna | 7')
  expect(formatAfterChange(rollover, 'speed_dial__star10')).toBe('speed_dial__star10 | Login Q | *10')
  expect(formatAfterChange(rollover, 'voicemail')).toBe('voicemail')
  expect(formatAfterChange(rollover, '')).toBe('')
})

it('gives each parking key its own slot', () => {
  // Key 2 takes 5901, so key 3 must skip it and take 5902.
  const layout = changeFunction(changeFunction(createLayout([]), 2, 'parking_slot'), 3, 'parking_slot')
  expect(toPhoneKeys(layout)[2]).toMatchObject({
    button_value: '5902',
    slot_number: 5902,
    button_label: 'P2',
  })
  // The keys at positions 2 to 100 occupy 5901 to 5999, the whole first range.
  const all = Array.from({ length: 99 }, (_, index) =>
    createKey(index + 2, 'parking_slot', { button_value: String(5901 + index) }),
  )
  // The next free slot starts the second range: 59100 - 59000 gives lot 100.
  expect(changeFunction(createLayout(all, 101), 101, 'parking_slot').LineButton[100]).toMatchObject({
    slot: 59_100,
    label: 'P100',
  })
  expect(setPhoneKeyParkingSlot(toPhoneKeyDraft(all[0] ?? createKey(1, '')), 5903)).toMatchObject({
    value: '5903',
    slot: 5903,
    label: 'P3',
  })
})

it('keeps a key with an unknown function until it gets another function', () => {
  // Filled with several fields to show that each survives the round trip.
  const door = createKey(3, 'dtmf', {
    speed_dial_value: '#9',
    button_value: '#9',
    button_label: 'Door',
    extension: 5,
  })
  // Changes the neighbouring key, so key 3 passes through an edit of the layout untouched.
  const layout = changeFunction(createLayout([door]), 2, 'rollover')
  expect(toPhoneKeys(layout)[2]).toEqual(door)
  // Its own change of function discards the preserved data, including the label "Door".
  expect(toPhoneKeys(changeFunction(layout, 3, 'rollover'))[2]).toMatchObject({
    button_function: 'rollover',
    button_label: '',
  })
})

it('always gives the first key the primary line', () => {
  // Covers a missing key, a blank one, one with another line and one with an unknown function.
  for (const stored of [
    [],
    [createKey(1, 'blank')],
    [createKey(1, 'line', { extension: 99 })],
    [createKey(1, 'dtmf')],
  ]) {
    expect(createLayout(stored).LineButton[0]).toMatchObject({
      function: 'line',
      extensionId: 5,
      value: '5',
    })
  }
  // The first key of the expansion module is not fixed and stays empty.
  expect(
    toPhoneKey(createLayout([], 1, 1).SidecarButton[0] ?? toPhoneKeyDraft(createKey(1, ''))),
  ).toMatchObject({
    button_function: '',
  })
})

it('finds duplicate keys and keys without an extension', () => {
  const layout = createLayout(
    [
      createKey(2, 'line', { extension: 5 }),
      createKey(3, 'presence', { extension: 7 }),
      createKey(4, 'voicemail'),
      { ...createKey(1, 'presence', { extension: 7 }), type: 'SidecarButton' },
    ],
    5,
    2,
  )
  const errors = findPhoneKeyLayoutErrors(layout)
  expect(errors).toEqual({ watchedTwice: new Set([7]), usedTwice: new Set([5]), isIncomplete: true })
  const keyErrors = [...layout.LineButton, ...layout.SidecarButton].map(key =>
    getPhoneKeyErrorKind(key, errors),
  )
  expect(keyErrors).toEqual([
    undefined,
    'usedTwice',
    'watchedTwice',
    'extensionMissing',
    undefined,
    'watchedTwice',
    undefined,
  ])
  expect(findPhoneKeyLayoutErrors(createLayout([createKey(2, 'line', { extension: 6 })]))).toMatchObject({
    isIncomplete: false,
  })
})

it('finds several lines on a phone that is meant for one', () => {
  const layout = createLayout([createKey(2, 'line', { extension: 6 })])
  expect(hasTooManyLineKeys(layout, 'T54W')).toBe(true)
  // Spaces, hyphens and case are ignored, so this name becomes "W60B", a model that may have
  // several lines.
  expect(hasTooManyLineKeys(layout, 'w-60 B')).toBe(false)
  // The primary line alone counts as one, which is not too many.
  expect(hasTooManyLineKeys(createLayout([]), 'T54W')).toBe(false)
})
