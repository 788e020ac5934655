/** Returns an unsigned 32-bit hash that is the same on every machine and in every version of the app. */
export function hashString(value: unknown): number {
  let hash = 5381
  for (const character of String(value).split('')) hash = Math.imul(hash, 33) ^ character.charCodeAt(0)
  return hash >>> 0
}

interface BadgeColors {
  background: string
  text: string
}

/** Returns colors derived from the text, so that a text has the same colors on every screen. */
export function getAutoColorBadgeColors(text: string, theme: 'light' | 'dark'): BadgeColors {
  if (text === null || text === undefined) {
    throw new Error('getAutoColorBadgeColors: text cannot be null or undefined')
  }
  if (!text.trim()) throw new Error('getAutoColorBadgeColors: text cannot be empty')
  const hash = hashString(text)
  const hue = Math.round((hash * 137.508) % 360)
  const saturation = 55 + (hash % 21)
  if (theme === 'dark') return { background: `hsl(${hue}, ${saturation}%, 80%)`, text: '#1a1a1a' }
  // Hues from yellow to cyan look brighter than others, so white text needs a darker background there.
  const lightness = hue > 35 && hue < 195 ? 26 : 35
  return { background: `hsl(${hue}, ${saturation}%, ${lightness}%)`, text: '#ffffff' }
}
