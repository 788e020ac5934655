// Formats a number while the user types it. The result always stands for the same number.
import { formatPhoneNumber, sanitizePhoneNumber, toE164PhoneNumber } from '@/core/formats/phone-numbers'

export function formatTypedPhoneNumber(previousText: string, typed: string): string {
  if (typed.length < previousText.length) return typed
  // The field adds these characters itself.
  if (/[)-]$/.test(typed)) return previousText
  return formatPastedPhoneNumber(typed)
}

export function formatPastedPhoneNumber(text: string): string {
  // A lone plus isn't a number yet, but must stay for the digits that follow.
  const formatted = formatPhoneNumber(text) || sanitizePhoneNumber(text)
  const e164Number = toE164PhoneNumber(text)
  return e164Number && e164Number !== toE164PhoneNumber(formatted) ? formatPhoneNumber(e164Number) : formatted
}
