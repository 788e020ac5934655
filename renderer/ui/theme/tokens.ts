/** Returns the CSS `var()` of a color token such as `fg.muted` or `bg.mutedLow`. */
export function colorTokenVar(token: string | { default: string }): string {
  const path = typeof token === 'string' ? token : token.default
  const name = path.replaceAll('.', '-').replace(/([a-z0-9])([A-Z])/g, '$1-$2')
  return `var(--${name.toLowerCase()})`
}

/** Returns a CSS length. A number without a unit is in pixels. */
export function toCssSize(value: number | string): string {
  return /^\d+(\.\d+)?$/.test(String(value)) ? `${value}px` : String(value)
}
