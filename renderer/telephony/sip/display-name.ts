// Names stand in quotes on the line; what would end them early has a backslash in front.

export function escapeDisplayName(name: string): string {
  return name.replaceAll(/\p{Cc}+/gu, ' ').replaceAll(/["\\]/g, '\\$&')
}

export function readDisplayName(text: string): string {
  return text.replaceAll(/\\(.)/g, '$1')
}
