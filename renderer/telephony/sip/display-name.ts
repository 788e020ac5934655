// SIP headers contain names in quotes. Quotes and backslashes in a name are escaped.

export function escapeDisplayName(name: string): string {
  return name.replaceAll(/\p{Cc}+/gu, ' ').replaceAll(/["\\]/g, '\\$&')
}

export function unescapeDisplayName(text: string): string {
  return text.replaceAll(/\\(.)/g, '$1')
}
