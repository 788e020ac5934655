// Reads and writes the values of stored documents. Ids and durations are strings, in older ones also numbers.

export interface NumberLimits {
  default: number
  min: number
  max: number
}

export const NODE_TIMEOUT_LIMITS = {
  transfer_and_continue: { default: 20, min: 5, max: 180 },
  transfer_and_rollover: { default: 20, min: 5, max: 600 },
  auto_attendant: { default: 4, min: 2, max: 20 },
  call_distribution: { default: 20, min: 2, max: 40 },
  external_transfer: { default: 30, min: 5, max: 300 },
} satisfies Record<string, NumberLimits>

export const WAIT_DURATION_LIMITS: NumberLimits = { default: 5, min: 1, max: 60 }
export const MENU_REPEAT_LIMITS: NumberLimits = { default: 0, min: 0, max: 5 }
export const DISTRIBUTION_WEIGHT_LIMITS: NumberLimits = { default: 1, min: 1, max: 100 }
const OPTION_LIMITS: NumberLimits = { default: 0, min: 0, max: 9999 }

export function clamp(value: number, { min, max }: NumberLimits): number {
  return Math.min(max, Math.max(min, value))
}

/** Reads a whole number from a stored value or typed text. Anything after the first digits is ignored. */
export function readInteger(value: unknown): number | null {
  const number = Number.parseInt(String(value), 10)
  return Number.isNaN(number) ? null : number
}

/** Returns a trimmed text, or a number as text. Returns `null` for anything else, and for "null" and "undefined". */
export function readStoredText(value: unknown): string | null {
  const text = typeof value === 'string' ? value.trim() : typeof value === 'number' ? String(value) : ''
  return text === '' || text === 'null' || text === 'undefined' ? null : text
}

/** Reads a text with the spaces around it, because "Sales: " may be a prefix for the names of callers. */
export function readUntrimmedStoredText(value: unknown): string | null {
  const text = readStoredText(value)
  return text !== null && typeof value === 'string' ? value : text
}

/** Returns false for the empty values that older versions stored where there is nothing. */
export function isNonEmptyValue(value: unknown): boolean {
  return typeof value === 'object' && value !== null ? Object.keys(value).length > 0 : Boolean(value)
}

export function readStoredBoolean(value: unknown): boolean {
  return value === true || value === 1 || value === '1' || value === 'true'
}

/** Returns `undefined` for `null`, so that the setting gets its default. */
export function toStoredIntegerText(value: number | null): string | undefined {
  return value === null ? undefined : String(value)
}

/** Clamps the number of a key or a webhook's response. All other texts, and leading zeros, stay as they are. */
export function clampOptionValueIfNumeric(value: string): string {
  const number = /^-?\d+$/.test(value) ? Number(value) : OPTION_LIMITS.default
  const clamped = clamp(number, OPTION_LIMITS)
  return clamped === number ? value : String(clamped)
}
