/** The style reference to a colour named as data name it: `fg.muted`, `bg.mutedLow`. */
export function colorTokenVar(token: string | { default: string }): string {
  const path = typeof token === 'string' ? token : token.default
  const name = path.replaceAll('.', '-').replace(/([a-z0-9])([A-Z])/g, '$1-$2')
  return `var(--${name.toLowerCase()})`
}

/** A length for a style: bare numbers are pixels. */
export function toCssSize(value: number | string): string {
  return /^\d+(\.\d+)?$/.test(String(value)) ? `${value}px` : String(value)
}
