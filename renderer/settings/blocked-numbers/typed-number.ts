// A number as it is shown while somebody writes it. However it is formatted, it stays the number that was meant.
import { formatPhoneNumber, sanitizePhoneNumber, toE164PhoneNumber } from '@/core/formats/phone-numbers'

export function formatTypedNumber(before: string, typed: string): string {
  if (typed.length < before.length) return typed
  // The field sets them itself.
  if (/[)-]$/.test(typed)) return before
  return formatPastedNumber(typed)
}

export function formatPastedNumber(text: string): string {
  // A lone plus is no number yet, but belongs to the one that begins.
  const shown = formatPhoneNumber(text) || sanitizePhoneNumber(text)
  const meant = toE164PhoneNumber(text)
  return meant && meant !== toE164PhoneNumber(shown) ? formatPhoneNumber(meant) : shown
}
