// Checks the keys of a phone, and converts them into the format of the service.
import type { Device, DeviceButton } from '@/core/service/devices'
import { normalizeKeyFunctionName } from './keys/key-functions'

/** A key that refers to its extension only by id. */
export interface PhoneKey extends Omit<DeviceButton, 'extension'> {
  /** The first key, and keys that dial, park or roll over on the phone's own line, have none: they follow that line. */
  extension?: number | null
}

interface LayoutOptions {
  includesSidecar?: boolean
  /** 0 and `undefined` mean no limit. */
  maxLineKeys?: number | undefined
  /** The id of the extension for the first key, and for keys that dial, park or roll over without one of their own. */
  primaryExtensionId?: number | undefined
  /** Whether to add a key for the primary line if the first key has no line. */
  beginsWithLine?: boolean
}

const FUNCTIONS_WITH_EXTENSION = ['line', 'presence', 'voicemail']
/** Functions whose `button_value` may be the id of an extension. */
const FUNCTIONS_WITH_ID_VALUE = [...FUNCTIONS_WITH_EXTENSION, 'rollover', 'speed_dial', 'dtmf']

/** Returns the keys of a stored phone. Some phones store the id of an extension only as `button_value`. */
export function toPhoneKeys({
  buttons,
  primary_extension: line,
}: Pick<Device, 'buttons' | 'primary_extension'>): PhoneKey[] {
  return (buttons ?? []).map(button => {
    const key = addMissingTarget({ ...button, extension: extensionIdOf(button.extension) ?? null })
    const extension = key.extension || readIdFromValue(key) || null
    const hasOwnExtension = FUNCTIONS_WITH_EXTENSION.includes(normalizeKeyFunctionName(key.button_function))
    const followsLine = isFirst(key) || (!hasOwnExtension && extension === line?.id)
    return followsLine ? removeExtension(key) : { ...key, extension }
  })
}

/** Some phones store the number of a speed dial only as `button_value`, and a parking slot only as `slot_number`. */
function addMissingTarget(key: PhoneKey): PhoneKey {
  const { button_value, speed_dial_value, slot_number } = key
  const functionName = normalizeKeyFunctionName(key.button_function)
  if (functionName === 'speed_dial' || functionName === 'dtmf')
    return { ...key, speed_dial_value: speed_dial_value?.trim() ? speed_dial_value : (button_value ?? null) }
  if (functionName === 'parking_slot' && !button_value?.trim() && slot_number)
    return { ...key, button_value: String(slot_number) }
  return key
}

/** Returns the keys with the changed ones in their positions. */
export function replacePhoneKeys(
  keys: readonly PhoneKey[],
  changedKeys: readonly PhoneKey[],
): readonly PhoneKey[] {
  if (changedKeys.length === 0) return keys
  const getPosition = ({ type, display_count }: PhoneKey) => `${type} ${display_count}`
  const changedPositions = new Set(changedKeys.map(getPosition))
  return [...keys.filter(key => !changedPositions.has(getPosition(key))), ...changedKeys].sort(
    (one, other) => one.type.localeCompare(other.type) || one.display_count - other.display_count,
  )
}

/** Returns the keys without references to deleted extensions. */
export function cleanUpPhoneKeyExtensions(
  keys: readonly PhoneKey[],
  deletedIds: ReadonlySet<number>,
): readonly PhoneKey[] {
  const isDeleted = ({ extension }: PhoneKey) => extension != null && deletedIds.has(extension)
  return keys.some(isDeleted) ? keys.map(key => (isDeleted(key) ? removeExtension(key) : key)) : keys
}

export function getPhoneKeyExtensionIds(keys: readonly PhoneKey[]): number[] {
  return keys.flatMap(({ extension }) => extension ?? [])
}

export function removeExtension(key: PhoneKey): PhoneKey {
  return { ...key, extension: null, ...(readIdFromValue(key) && { button_value: null }) }
}

function readIdFromValue({ button_function, button_value, speed_dial_value }: PhoneKey): number | undefined {
  const isId =
    FUNCTIONS_WITH_ID_VALUE.includes(normalizeKeyFunctionName(button_function)) &&
    /^\d+$/.test(button_value ?? '')
  // The `button_value` of a speed dial may be the dialed number instead of an id.
  return isId && button_value !== speed_dial_value ? Number(button_value) : undefined
}

/** Returns the keys as the service expects them, without keys that lack their number or extension. */
export function toDeviceButtons(
  keys: readonly PhoneKey[],
  { primaryExtensionId, beginsWithLine = false, ...limits }: LayoutOptions,
): DeviceButton[] {
  const buttons = keys.filter(key => isWithin(limits, key)).flatMap(key => toButton(key, primaryExtensionId))
  const hasFirstLine = buttons.some(button => isFirst(button) && button.button_function === 'line')
  if (!beginsWithLine || !primaryExtensionId || hasFirstLine) return buttons
  const line = { type: 'LineButton', display_count: 1, button_function: 'line' } as const
  const firstKey = { ...line, extension: primaryExtensionId, button_value: String(primaryExtensionId) }
  return [firstKey, ...buttons.filter(button => !isFirst(button))]
}

/** Returns the id of an extension. The service sends it either alone or in an object. */
function extensionIdOf(extension: DeviceButton['extension']): number | undefined {
  return (typeof extension === 'object' ? extension?.id : extension) ?? undefined
}

function isFirst({ type, display_count }: PhoneKey | DeviceButton): boolean {
  return type === 'LineButton' && display_count === 1
}

function isWithin({ includesSidecar = true, maxLineKeys = 0 }: LayoutOptions, key: PhoneKey): boolean {
  if (key.type === 'SidecarButton') return includesSidecar
  return !(maxLineKeys > 0 && Number.isFinite(maxLineKeys)) || key.display_count <= maxLineKeys
}

function toButton(key: PhoneKey, primaryExtensionId: number | undefined): DeviceButton[] {
  const { type, display_count, slot_number } = key
  const functionName = normalizeKeyFunctionName(key.button_function)
  const value = key.button_value?.trim() ?? ''
  const dialedNumber = key.speed_dial_value?.trim() ?? ''
  const common = {
    type,
    display_count,
    button_function: functionName,
    ...(key.button_label && { button_label: key.button_label.trim() }),
  }
  const ownExtension = key.extension ?? undefined
  const extension = FUNCTIONS_WITH_EXTENSION.includes(functionName)
    ? isFirst(key)
      ? primaryExtensionId
      : ownExtension
    : (ownExtension ?? primaryExtensionId)
  if (!extension) return []
  switch (functionName) {
    case 'line':
    case 'presence':
    case 'voicemail':
      return [{ ...common, extension, button_value: String(extension) }]
    case 'speed_dial':
    case 'dtmf':
      return dialedNumber
        ? [{ ...common, extension, button_value: dialedNumber, speed_dial_value: dialedNumber }]
        : []
    case 'parking_slot': {
      const slot = slot_number ?? Number(value)
      const number = Number.isFinite(slot) ? { slot_number: slot } : {}
      return value ? [{ ...common, extension, button_value: value, ...number }] : []
    }
    case 'rollover':
      return [{ ...common, extension, button_value: value || String(extension) }]
    default:
      // A function that this version doesn't know. The key stays as it is stored.
      return functionName ? [{ ...key, extension }] : []
  }
}
