export function stripMacSeparators(text: string): string {
  return text.replace(/[\s:.-]/g, '')
}

/** `00:15:65:0A:0B:0C`; a text that is no address stays as it is. */
export function formatMacAddress(text: string | null | undefined): string {
  if (!text) return ''
  const digits = stripMacSeparators(text).toUpperCase()
  return digits.length === 12 ? digits.replace(/..(?!$)/g, '$&:') : text
}

/** The service knows addresses without their separators. */
export function normalizeMacSearch(search: string): string {
  const text = search.trim()
  return /^[\da-f]{2}([:.-])(?:[\da-f]{2}\1){4}[\da-f]{2}$/i.test(text) ? stripMacSeparators(text) : text
}
