// Formats a number while the user types it. The result always stands for the same number.
import { formatPhoneNumber, sanitizePhoneNumber, toE164PhoneNumber } from '@/core/formats/phone-numbers'

export function formatTypedPhoneNumber(before: string, typed: string): string {
  if (typed.length < before.length) return typed
  // The field adds these characters itself.
  if (/[)-]$/.test(typed)) return before
  return formatPastedPhoneNumber(typed)
}

export function formatPastedPhoneNumber(text: string): string {
  // A lone plus isn't a number yet, but must stay for the digits that follow.
  const shown = formatPhoneNumber(text) || sanitizePhoneNumber(text)
  const meant = toE164PhoneNumber(text)
  return meant && meant !== toE164PhoneNumber(shown) ? formatPhoneNumber(meant) : shown
}
