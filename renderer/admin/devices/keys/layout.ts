// All keys of a phone: how they stand, and what is wrong with them.
import type { PhoneKey } from '../key-layout'
import { isPrimaryKey, type KeyDraft, readKey, startKey, writeKey } from './key-draft'
import { findKeyFunction } from './key-functions'
import { isParkingSlot } from './parking-slots'

export type KeyType = PhoneKey['type']
/** The keys of the phone itself, and those of the module beside it. */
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
      const key = button ? readKey(button) : startKey({ type, position })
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
  return [...layout.LineButton, ...layout.SidecarButton].map(writeKey)
}

export function replaceKey(layout: KeyLayout, key: KeyDraft): KeyLayout {
  return { ...layout, [key.type]: layout[key.type].with(key.position - 1, key) }
}

/** The same things in another order. The first line key stays where it is: then there is none. */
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

export interface LayoutFaults {
  /** Watched by several keys. */
  watchedTwice: ReadonlySet<number>
  /** The lines of several keys. */
  usedTwice: ReadonlySet<number>
  /** Some key needs an extension, and has none. */
  isIncomplete: boolean
}

export function findFaults(layout: KeyLayout): LayoutFaults {
  const keys = [...layout.LineButton, ...layout.SidecarButton]
  return {
    watchedTwice: findRepeated(keys.filter(key => kindOf(key) === 'presence')),
    usedTwice: findRepeated(keys.filter(key => kindOf(key) === 'line')),
    isIncomplete: keys.some(lacksExtension),
  }
}

/** What is wrong with this key: the name of the text that says it. */
export function findFault(
  key: KeyDraft,
  { watchedTwice, usedTwice }: LayoutFaults,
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

/** They serve several handsets, each with a line. */
const MULTI_LINE_MODELS = ['W52P', 'W60B', 'W70B', 'AX83H']

/** More than one line on a phone that is meant for one. */
export function hasSeveralLines(layout: KeyLayout, modelName: string | undefined): boolean {
  if (MULTI_LINE_MODELS.includes((modelName ?? '').replace(/[\s-]/g, '').toUpperCase())) return false
  return [...layout.LineButton, ...layout.SidecarButton].filter(key => kindOf(key) === 'line').length > 1
}

function kindOf(key: KeyDraft) {
  return findKeyFunction(key.function)?.kind
}
