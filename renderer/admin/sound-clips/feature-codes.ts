/** The numbers that users dial after a star to record a clip, or 0 for none. Clips of a PBX can't share a number. */
export const SOUND_CLIP_RECORDING_CODES = [0, 100, 101, 102, 103, 104, 105, 106, 107, 108, 109]

export function formatFeatureCode(code: number): string {
  return `*${code}`
}
