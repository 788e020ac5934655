export function stripMacSeparators(text: string): string {
  return text.replace(/[\s:.-]/g, '')
}

/** Returns an address such as `00:15:65:0A:0B:0C`. Text that is not a MAC address is returned unchanged. */
export function formatMacAddress(text: string | null | undefined): string {
  if (!text) return ''
  const digits = stripMacSeparators(text).toUpperCase()
  return digits.length === 12 ? digits.replace(/..(?!$)/g, '$&:') : text
}

/** Removes the separators from a complete MAC address, because the service stores addresses without them. */
export function normalizeMacSearch(search: string): string {
  const text = search.trim()
  return /^[\da-f]{2}([:.-])(?:[\da-f]{2}\1){4}[\da-f]{2}$/i.test(text) ? stripMacSeparators(text) : text
}
