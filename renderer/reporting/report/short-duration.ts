/** Formats as 45s, 1m 1s, 2m or 1h 5m. Leaves out seconds from one hour on. */
export function formatShortDuration(seconds: number): string {
  const [hours, minutes, rest] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
  if (hours > 0) return minutes > 0 ? `${hours}h ${minutes}m` : `${hours}h`
  if (minutes === 0) return `${rest}s`
  return rest > 0 ? `${minutes}m ${rest}s` : `${minutes}m`
}
