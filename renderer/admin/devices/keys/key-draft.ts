// A key as the editor shows it, and its conversion from and to the stored key.
import type { PhoneKey } from '../key-layout'
import { findPhoneKeyFunction, findSpeedDialPresetId, normalizeKeyFunctionName } from './key-functions'
import { formatParkingKeyLabel, getFreeOrFirstParkingSlot, isParkingSlot } from './parking-slots'

/** An extension that a key can be bound to. */
export interface PhoneKeyExtension {
  id: number
  number: string
  name: string
}

export interface PhoneKeyDraft {
  type: PhoneKey['type']
  /** The position among the keys of this type, counting from 1. */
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
  unsupportedKey?: PhoneKey
}

type KeyPosition = Pick<PhoneKeyDraft, 'type' | 'position'>

export function isFirstLineKey({ type, position }: KeyPosition): boolean {
  return type === 'LineButton' && position === 1
}

export function createEmptyPhoneKeyDraft({ type, position }: KeyPosition): PhoneKeyDraft {
  const isPrimary = isFirstLineKey({ type, position })
  return { type, position, function: isPrimary ? 'line' : '', ...EMPTY_TARGET, label: '' }
}

const EMPTY_TARGET = { extensionId: undefined, value: '', number: '', slot: undefined }

export function toPhoneKeyDraft(stored: PhoneKey): PhoneKeyDraft {
  const name = normalizeKeyFunctionName(stored.button_function)
  const label = stored.button_label ?? ''
  const number = stored.speed_dial_value ?? ''
  // Presets are dialed. A `dtmf` key sends the same number as tones during a call, so it is no preset.
  const functionValue = (name === 'speed_dial' && findSpeedDialPresetId(number, label)) || name
  return {
    type: stored.type,
    position: stored.display_count,
    function: functionValue,
    extensionId: stored.extension ?? undefined,
    label,
    value: stored.button_value ?? '',
    number,
    slot: stored.slot_number ?? undefined,
    ...(findPhoneKeyFunction(functionValue) ? {} : { unsupportedKey: stored }),
  }
}

export function toPhoneKey(key: PhoneKeyDraft): PhoneKey {
  if (key.unsupportedKey) return { ...key.unsupportedKey, display_count: key.position }
  const { kind, preset } = findPhoneKeyFunction(key.function) ?? {}
  const isSpeedDial = kind === 'speed_dial'
  return {
    type: key.type,
    display_count: key.position,
    button_function: kind ?? '',
    button_label: key.label,
    extension: isFirstLineKey(key) ? null : (key.extensionId ?? null),
    button_value: isSpeedDial ? null : key.value.trim() || null,
    // Removing spaces here would prevent typing them. They are removed when the phone is saved.
    speed_dial_value: isSpeedDial ? (key.number.trim() ? key.number : (preset?.number ?? null)) : null,
    slot_number: kind === 'parking_slot' ? (key.slot ?? null) : null,
  }
}

interface FunctionChangeContext {
  /** The extensions that a key can watch. */
  watchable: readonly PhoneKeyExtension[]
  /** The parking slots of the other keys. */
  usedSlots: ReadonlySet<number>
}

/** Returns the key with another function and suitable default values. */
export function changePhoneKeyFunction(
  key: PhoneKeyDraft,
  next: string,
  { watchable, usedSlots }: FunctionChangeContext,
): PhoneKeyDraft {
  const { kind, preset } = findPhoneKeyFunction(next) ?? {}
  const { unsupportedKey: _, ...rest } = key
  const changedKey = { ...rest, function: next }
  switch (kind) {
    case undefined:
      return { ...changedKey, ...EMPTY_TARGET, label: '' }
    case 'line':
      return { ...changedKey, ...EMPTY_TARGET, extensionId: key.extensionId, label: `Line ${key.position}` }
    case 'rollover':
      return { ...changedKey, ...EMPTY_TARGET, extensionId: key.extensionId, label: '' }
    case 'presence':
      return setPhoneKeyExtension({ ...changedKey, ...EMPTY_TARGET }, watchable[0])
    case 'voicemail':
      return { ...changedKey, ...EMPTY_TARGET, label: '' }
    case 'parking_slot': {
      // For other functions, the value is the id of an extension, which may equal the number of a slot.
      const hasSlot = findPhoneKeyFunction(key.function)?.kind === kind && isParkingSlot(key.value)
      return setPhoneKeyParkingSlot(
        changedKey,
        hasSlot ? Number(key.value) : getFreeOrFirstParkingSlot(usedSlots),
      )
    }
    case 'speed_dial':
      return {
        ...changedKey,
        ...EMPTY_TARGET,
        number: preset?.number ?? '',
        label: preset?.label ?? key.label,
      }
  }
}

/** Returns the key with another extension, or with none, and a suitable label. */
export function setPhoneKeyExtension(
  key: PhoneKeyDraft,
  target: PhoneKeyExtension | undefined,
): PhoneKeyDraft {
  if (!target) return { ...key, extensionId: undefined, value: '', label: '' }
  const updatedKey = { ...key, extensionId: target.id, value: String(target.id) }
  switch (findPhoneKeyFunction(key.function)?.kind) {
    case 'line':
      return { ...updatedKey, label: `Line ${key.position}` }
    case 'presence':
      return { ...updatedKey, label: target.name }
    case 'voicemail':
      return { ...updatedKey, label: `VM ${target.number}` }
    default:
      return updatedKey
  }
}

/** Returns the key with another parking slot, and the label for this slot. */
export function setPhoneKeyParkingSlot(key: PhoneKeyDraft, slot: number): PhoneKeyDraft {
  return { ...key, ...EMPTY_TARGET, value: String(slot), slot, label: formatParkingKeyLabel(slot) }
}
