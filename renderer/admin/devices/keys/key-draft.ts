// A key as the editor shows it, and its conversion from and to the stored key.
import type { PhoneKey } from '../key-layout'
import { findPhoneKeyFunction, findSpeedDialPreset, normalizeKeyFunctionName } from './key-functions'
import { findFreeParkingSlot, formatParkingKeyLabel, isParkingSlot } from './parking-slots'

/** An extension that a key can be bound to. */
export interface PhoneKeyExtension {
  id: number
  number: string
  name: string
}

export interface PhoneKeyDraft {
  type: PhoneKey['type']
  /** Counts from 1. */
  position: number
  /** A `value` of `PHONE_KEY_FUNCTIONS`. */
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

type KeyPlace = Pick<PhoneKeyDraft, 'type' | 'position'>

export function isFirstLineKey({ type, position }: KeyPlace): boolean {
  return type === 'LineButton' && position === 1
}

export function createPhoneKeyDraft({ type, position }: KeyPlace): PhoneKeyDraft {
  const isPrimary = isFirstLineKey({ type, position })
  return { type, position, function: isPrimary ? 'line' : '', ...NOTHING, label: '' }
}

const NOTHING = { extensionId: undefined, value: '', number: '', slot: undefined }

export function toPhoneKeyDraft(stored: PhoneKey): PhoneKeyDraft {
  const name = normalizeKeyFunctionName(stored.button_function)
  const label = stored.button_label ?? ''
  const number = stored.speed_dial_value ?? ''
  const dials = name === 'speed_dial' || name === 'dtmf'
  const chosen = (dials && findSpeedDialPreset(number, label)) || name
  return {
    type: stored.type,
    position: stored.display_count,
    function: chosen,
    extensionId: stored.extension ?? undefined,
    label,
    value: stored.button_value ?? '',
    number,
    slot: stored.slot_number ?? undefined,
    ...(findPhoneKeyFunction(chosen) ? {} : { foreign: stored }),
  }
}

export function toPhoneKey(key: PhoneKeyDraft): PhoneKey {
  if (key.foreign) return { ...key.foreign, display_count: key.position }
  const { kind, preset } = findPhoneKeyFunction(key.function) ?? {}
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
  watchable: readonly PhoneKeyExtension[]
  /** The parking slots of the other keys. */
  takenSlots: ReadonlySet<number>
}

/** Returns the key with another function and suitable default values. */
export function changePhoneKeyFunction(
  key: PhoneKeyDraft,
  next: string,
  { watchable, takenSlots }: Surroundings,
): PhoneKeyDraft {
  const { kind, preset } = findPhoneKeyFunction(next) ?? {}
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
      return setPhoneKeyExtension({ ...kept, ...NOTHING }, watchable[0])
    case 'voicemail':
      return { ...kept, ...NOTHING, label: '' }
    case 'parking_slot': {
      // For other functions, the value is the id of an extension, which may look like a slot.
      const hasSlot = findPhoneKeyFunction(key.function)?.kind === kind && isParkingSlot(key.value)
      return setPhoneKeyParkingSlot(kept, hasSlot ? Number(key.value) : findFreeParkingSlot(takenSlots))
    }
    case 'speed_dial':
      return { ...kept, ...NOTHING, number: preset?.number ?? '', label: preset?.label ?? key.label }
  }
}

/** Returns the key with another extension, or with none, and a suitable label. */
export function setPhoneKeyExtension(
  key: PhoneKeyDraft,
  target: PhoneKeyExtension | undefined,
): PhoneKeyDraft {
  if (!target) return { ...key, extensionId: undefined, value: '', label: '' }
  const bound = { ...key, extensionId: target.id, value: String(target.id) }
  switch (findPhoneKeyFunction(key.function)?.kind) {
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

export function setPhoneKeyParkingSlot(key: PhoneKeyDraft, slot: number): PhoneKeyDraft {
  return { ...key, ...NOTHING, value: String(slot), slot, label: formatParkingKeyLabel(slot) }
}
