// A key as the editor shows it, and its conversion from and to the stored key.
import type { PhoneKey } from '../key-layout'
import { findKeyFunction, findPreset, readFunctionName } from './key-functions'
import { findFreeSlot, formatParkingKeyLabel, isParkingSlot } from './parking-slots'

/** An extension that a key can be bound to. */
export interface KeyTarget {
  id: number
  number: string
  name: string
}

export interface KeyDraft {
  type: PhoneKey['type']
  /** Counts from 1. */
  position: number
  /** A `value` of `KEY_FUNCTIONS`. */
  function: string
  extensionId: number | undefined
  label: string
  value: string
  /** The phone number of a speed dial. */
  number: string
  slot: number | undefined
  /** The stored key, if the editor doesn't offer its function. It is kept until the user selects another one. */
  foreign?: PhoneKey
}

type KeyPlace = Pick<KeyDraft, 'type' | 'position'>

export function isPrimaryKey({ type, position }: KeyPlace): boolean {
  return type === 'LineButton' && position === 1
}

export function createKeyDraft({ type, position }: KeyPlace): KeyDraft {
  const isPrimary = isPrimaryKey({ type, position })
  return { type, position, function: isPrimary ? 'line' : '', ...NOTHING, label: '' }
}

const NOTHING = { extensionId: undefined, value: '', number: '', slot: undefined }

export function toKeyDraft(stored: PhoneKey): KeyDraft {
  const name = readFunctionName(stored.button_function)
  const label = stored.button_label ?? ''
  const number = stored.speed_dial_value ?? ''
  const dials = name === 'speed_dial' || name === 'dtmf'
  const chosen = (dials && findPreset(number, label)) || name
  return {
    type: stored.type,
    position: stored.display_count,
    function: chosen,
    extensionId: stored.extension ?? undefined,
    label,
    value: stored.button_value ?? '',
    number,
    slot: stored.slot_number ?? undefined,
    ...(findKeyFunction(chosen) ? {} : { foreign: stored }),
  }
}

export function toPhoneKey(key: KeyDraft): PhoneKey {
  if (key.foreign) return { ...key.foreign, display_count: key.position }
  const { kind, preset } = findKeyFunction(key.function) ?? {}
  const dials = kind === 'speed_dial'
  return {
    type: key.type,
    display_count: key.position,
    button_function: kind ?? '',
    button_label: key.label,
    extension: key.extensionId ?? null,
    button_value: dials ? null : key.value.trim() || null,
    // Removing spaces here would prevent typing them. They are removed when the phone is saved.
    speed_dial_value: dials ? (key.number.trim() ? key.number : (preset?.number ?? null)) : null,
    slot_number: kind === 'parking_slot' ? (key.slot ?? null) : null,
  }
}

interface Surroundings {
  /** The extensions that a key can watch. */
  watchable: readonly KeyTarget[]
  /** The parking slots of the other keys. */
  takenSlots: ReadonlySet<number>
}

/** Returns the key with another function and suitable default values. */
export function changeFunction(
  key: KeyDraft,
  next: string,
  { watchable, takenSlots }: Surroundings,
): KeyDraft {
  const { kind, preset } = findKeyFunction(next) ?? {}
  const { foreign: _, ...known } = key
  const kept = { ...known, function: next }
  switch (kind) {
    case undefined:
      return { ...kept, ...NOTHING, label: '' }
    case 'line':
      return { ...kept, ...NOTHING, extensionId: key.extensionId, label: `Line ${key.position}` }
    case 'rollover':
      return { ...kept, ...NOTHING, extensionId: key.extensionId, label: '' }
    case 'presence':
      return setKeyTarget({ ...kept, ...NOTHING }, watchable[0])
    case 'voicemail':
      return { ...kept, ...NOTHING, label: '' }
    case 'parking_slot': {
      // For other functions, the value is the id of an extension, which may look like a slot.
      const hasSlot = findKeyFunction(key.function)?.kind === kind && isParkingSlot(key.value)
      return setParkingSlot(kept, hasSlot ? Number(key.value) : findFreeSlot(takenSlots))
    }
    case 'speed_dial':
      return { ...kept, ...NOTHING, number: preset?.number ?? '', label: preset?.label ?? key.label }
  }
}

/** Returns the key with another extension, or with none, and a suitable label. */
export function setKeyTarget(key: KeyDraft, target: KeyTarget | undefined): KeyDraft {
  if (!target) return { ...key, extensionId: undefined, value: '', label: '' }
  const bound = { ...key, extensionId: target.id, value: String(target.id) }
  switch (findKeyFunction(key.function)?.kind) {
    case 'line':
      return { ...bound, label: `Line ${key.position}` }
    case 'presence':
      return { ...bound, label: target.name }
    case 'voicemail':
      return { ...bound, label: `VM ${target.number}` }
    default:
      return bound
  }
}

export function setParkingSlot(key: KeyDraft, slot: number): KeyDraft {
  return { ...key, ...NOTHING, value: String(slot), slot, label: formatParkingKeyLabel(slot) }
}
