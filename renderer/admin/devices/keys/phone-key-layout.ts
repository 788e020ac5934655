// The arrangement of all keys of a phone, and its validation.
import { deepEqual } from '@/core/formats/deep-equal'
import type { PhoneKey } from '../key-layout'
import {
  createEmptyPhoneKeyDraft,
  isFirstLineKey,
  type PhoneKeyDraft,
  toPhoneKey,
  toPhoneKeyDraft,
} from './key-draft'
import { findPhoneKeyFunction } from './key-functions'
import { isParkingSlot } from './parking-slots'

/** `LineButton` for keys of the phone, `SidecarButton` for keys of its expansion module. */
export type PhoneKeyPanelKind = PhoneKey['type']
/** The configured keys of one phone, with their functions: those on the phone and those on its expansion module. */
export type PhoneKeyLayout = Record<PhoneKeyPanelKind, readonly PhoneKeyDraft[]>

/** The numbers of keys on the phone and on its expansion module, and the line of the phone's first key. */
export interface PhoneKeyLayoutOptions {
  lineCount: number
  sidecarCount: number
  primaryExtensionId: number | undefined
}

/**
 * Returns the keys of the phone and of its expansion module by position. Positions without a stored key get a new one.
 */
export function toPhoneKeyLayout(
  buttons: readonly PhoneKey[],
  { lineCount, sidecarCount, primaryExtensionId }: PhoneKeyLayoutOptions,
): PhoneKeyLayout {
  const stored = new Map(buttons.map(button => [`${button.type} ${button.display_count}`, button]))
  const readKeys = (type: PhoneKeyPanelKind, count: number) =>
    Array.from({ length: count }, (_, index) => {
      const position = index + 1
      const button = stored.get(`${type} ${position}`)
      const key = button ? toPhoneKeyDraft(button) : createEmptyPhoneKeyDraft({ type, position })
      return isFirstLineKey(key) ? setPrimaryLine(key, primaryExtensionId) : key
    })
  return {
    LineButton: readKeys('LineButton', lineCount),
    SidecarButton: readKeys('SidecarButton', sidecarCount),
  }
}

function setPrimaryLine(key: PhoneKeyDraft, extensionId: number | undefined): PhoneKeyDraft {
  const { unsupportedKey: _, ...rest } = key
  return { ...rest, function: 'line', extensionId, value: extensionId ? String(extensionId) : '' }
}

/** Returns the keys of `after` that differ from those in the same position of `before`. */
export function getChangedPhoneKeys(before: PhoneKeyLayout, after: PhoneKeyLayout): PhoneKey[] {
  const previousKeys = [...before.LineButton, ...before.SidecarButton]
  return [...after.LineButton, ...after.SidecarButton]
    .filter((key, index) => !deepEqual(key, previousKeys[index]))
    .map(toPhoneKey)
}

export function replacePhoneKey(layout: PhoneKeyLayout, key: PhoneKeyDraft): PhoneKeyLayout {
  return { ...layout, [key.type]: layout[key.type].with(key.position - 1, key) }
}

/** Returns the rows in their new order, or `undefined` if the move is not allowed. The phone's first key is fixed. */
export function movePhoneKeyRow<Row>(
  rows: readonly Row[],
  type: PhoneKeyPanelKind,
  from: number,
  to: number,
): Row[] | undefined {
  const first = type === 'LineButton' ? 1 : 0
  const row = rows[from]
  if (row === undefined || from === to || Math.min(from, to) < first || to >= rows.length) return undefined
  return rows.toSpliced(from, 1).toSpliced(to, 0, row)
}

export function renumberPhoneKeys(keys: readonly PhoneKeyDraft[]): PhoneKeyDraft[] {
  return keys.map((key, index) => ({ ...key, position: index + 1 }))
}

export function findParkingSlotsOfOtherKeys(layout: PhoneKeyLayout, excludedKey: PhoneKeyDraft): Set<number> {
  const others = [...layout.LineButton, ...layout.SidecarButton].filter(
    key => key.type !== excludedKey.type || key.position !== excludedKey.position,
  )
  return new Set(
    others
      .filter(key => getFunctionKind(key) === 'parking_slot' && isParkingSlot(key.value))
      .map(key => Number(key.value)),
  )
}

/** The errors of a whole layout, not sorted by key. `getPhoneKeyErrorKind` returns the error of a single key. */
export interface PhoneKeyLayoutErrors {
  /** Ids of the extensions that several keys watch. */
  watchedTwice: ReadonlySet<number>
  /** Ids of the lines that several keys use. */
  usedTwice: ReadonlySet<number>
  /** Whether a key lacks the extension that it needs. */
  isIncomplete: boolean
}

export function findPhoneKeyLayoutErrors(layout: PhoneKeyLayout): PhoneKeyLayoutErrors {
  const keys = [...layout.LineButton, ...layout.SidecarButton]
  return {
    watchedTwice: findRepeated(keys.filter(key => getFunctionKind(key) === 'presence')),
    usedTwice: findRepeated(keys.filter(key => getFunctionKind(key) === 'line')),
    isIncomplete: keys.some(lacksExtension),
  }
}

/** Returns what is wrong with a key, as the last part of a translation key. */
export function getPhoneKeyErrorKind(
  key: PhoneKeyDraft,
  { watchedTwice, usedTwice }: PhoneKeyLayoutErrors,
): 'watchedTwice' | 'usedTwice' | 'extensionMissing' | undefined {
  if (lacksExtension(key)) return 'extensionMissing'
  if (key.extensionId === undefined || isFirstLineKey(key)) return undefined
  const kind = getFunctionKind(key)
  if (kind === 'presence' && watchedTwice.has(key.extensionId)) return 'watchedTwice'
  return kind === 'line' && usedTwice.has(key.extensionId) ? 'usedTwice' : undefined
}

function lacksExtension(key: PhoneKeyDraft): boolean {
  const kind = getFunctionKind(key)
  const isBound = kind === 'line' || kind === 'presence' || kind === 'voicemail'
  return isBound && key.extensionId === undefined && !isFirstLineKey(key)
}

function findRepeated(keys: readonly PhoneKeyDraft[]): Set<number> {
  const ids = keys.flatMap(({ extensionId }) => extensionId ?? [])
  return new Set(ids.filter((id, index) => ids.indexOf(id) !== index))
}

/** Models that serve several handsets, each with its own line. */
const MULTI_LINE_MODELS = ['W52P', 'W60B', 'W70B', 'AX83H']

/** Returns whether a phone that is meant for one line has several. */
export function hasTooManyLineKeys(layout: PhoneKeyLayout, modelName: string | undefined): boolean {
  if (MULTI_LINE_MODELS.includes((modelName ?? '').replace(/[\s-]/g, '').toUpperCase())) return false
  return (
    [...layout.LineButton, ...layout.SidecarButton].filter(key => getFunctionKind(key) === 'line').length > 1
  )
}

function getFunctionKind(key: PhoneKeyDraft) {
  return findPhoneKeyFunction(key.function)?.kind
}
