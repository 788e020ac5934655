// The arrangement of all keys of a phone, and its validation.
import type { PhoneKey } from '../key-layout'
import { createKeyDraft, isPrimaryKey, type KeyDraft, toKeyDraft, toPhoneKey } from './key-draft'
import { findKeyFunction } from './key-functions'
import { isParkingSlot } from './parking-slots'

export type KeyType = PhoneKey['type']
/** The keys of the phone and those of its expansion module. */
export type KeyLayout = Record<KeyType, readonly KeyDraft[]>

export interface LayoutRules {
  lineCount: number
  sidecarCount: number
  primaryExtensionId: number | undefined
}

export function readLayout(
  buttons: readonly PhoneKey[],
  { lineCount, sidecarCount, primaryExtensionId }: LayoutRules,
): KeyLayout {
  const stored = new Map(buttons.map(button => [`${button.type} ${button.display_count}`, button]))
  const readTable = (type: KeyType, count: number) =>
    Array.from({ length: count }, (_, index) => {
      const position = index + 1
      const button = stored.get(`${type} ${position}`)
      const key = button ? toKeyDraft(button) : createKeyDraft({ type, position })
      return isPrimaryKey(key) ? followPrimaryLine(key, primaryExtensionId) : key
    })
  return {
    LineButton: readTable('LineButton', lineCount),
    SidecarButton: readTable('SidecarButton', sidecarCount),
  }
}

function followPrimaryLine(key: KeyDraft, extensionId: number | undefined): KeyDraft {
  const { foreign: _, ...known } = key
  return { ...known, function: 'line', extensionId, value: extensionId ? String(extensionId) : '' }
}

export function writeLayout(layout: KeyLayout): PhoneKey[] {
  return [...layout.LineButton, ...layout.SidecarButton].map(toPhoneKey)
}

export function replaceKey(layout: KeyLayout, key: KeyDraft): KeyLayout {
  return { ...layout, [key.type]: layout[key.type].with(key.position - 1, key) }
}

/** Returns the items in their new order, or `undefined` if the move is not allowed. The first line key is fixed. */
export function moveItem<Item>(
  items: readonly Item[],
  type: KeyType,
  from: number,
  to: number,
): Item[] | undefined {
  const first = type === 'LineButton' ? 1 : 0
  const item = items[from]
  if (item === undefined || from === to || Math.min(from, to) < first || to >= items.length) return undefined
  return items.toSpliced(from, 1).toSpliced(to, 0, item)
}

export function numberKeys(keys: readonly KeyDraft[]): KeyDraft[] {
  return keys.map((key, index) => ({ ...key, position: index + 1 }))
}

export function findTakenSlots(layout: KeyLayout, except: KeyDraft): Set<number> {
  const others = [...layout.LineButton, ...layout.SidecarButton].filter(
    key => key.type !== except.type || key.position !== except.position,
  )
  return new Set(
    others
      .filter(key => kindOf(key) === 'parking_slot' && isParkingSlot(key.value))
      .map(key => Number(key.value)),
  )
}

export interface LayoutErrors {
  /** Ids of the extensions that several keys watch. */
  watchedTwice: ReadonlySet<number>
  /** Ids of the lines that several keys use. */
  usedTwice: ReadonlySet<number>
  /** Whether a key lacks the extension that it needs. */
  isIncomplete: boolean
}

export function findLayoutErrors(layout: KeyLayout): LayoutErrors {
  const keys = [...layout.LineButton, ...layout.SidecarButton]
  return {
    watchedTwice: findRepeated(keys.filter(key => kindOf(key) === 'presence')),
    usedTwice: findRepeated(keys.filter(key => kindOf(key) === 'line')),
    isIncomplete: keys.some(lacksExtension),
  }
}

/** Returns the error of this key, which is also the last part of its translation key. */
export function getKeyError(
  key: KeyDraft,
  { watchedTwice, usedTwice }: LayoutErrors,
): 'watchedTwice' | 'usedTwice' | 'extensionMissing' | undefined {
  if (lacksExtension(key)) return 'extensionMissing'
  if (key.extensionId === undefined || isPrimaryKey(key)) return undefined
  const kind = kindOf(key)
  if (kind === 'presence' && watchedTwice.has(key.extensionId)) return 'watchedTwice'
  return kind === 'line' && usedTwice.has(key.extensionId) ? 'usedTwice' : undefined
}

function lacksExtension(key: KeyDraft): boolean {
  const kind = kindOf(key)
  const isBound = kind === 'line' || kind === 'presence' || kind === 'voicemail'
  return isBound && key.extensionId === undefined && !isPrimaryKey(key)
}

function findRepeated(keys: readonly KeyDraft[]): Set<number> {
  const ids = keys.flatMap(({ extensionId }) => extensionId ?? [])
  return new Set(ids.filter((id, index) => ids.indexOf(id) !== index))
}

/** Models that serve several handsets, each with its own line. */
const MULTI_LINE_MODELS = ['W52P', 'W60B', 'W70B', 'AX83H']

/** Returns whether a phone that is meant for one line has several. */
export function hasSeveralLines(layout: KeyLayout, modelName: string | undefined): boolean {
  if (MULTI_LINE_MODELS.includes((modelName ?? '').replace(/[\s-]/g, '').toUpperCase())) return false
  return [...layout.LineButton, ...layout.SidecarButton].filter(key => kindOf(key) === 'line').length > 1
}

function kindOf(key: KeyDraft) {
  return findKeyFunction(key.function)?.kind
}
