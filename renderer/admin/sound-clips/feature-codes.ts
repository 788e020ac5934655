/** What people dial after a star to record a clip anew; 0 for none. Each belongs to one clip of the PBX. */
export const FEATURE_CODES = [0, 100, 101, 102, 103, 104, 105, 106, 107, 108, 109]

export function formatFeatureCode(code: number): string {
  return `*${code}`
}
