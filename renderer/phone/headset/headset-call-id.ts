const MAX_ID = 2 ** 31 - 1

/** Converts a call's UUID to the numeric ID that headsets need. The result is the same in every window. */
export function toHeadsetCallId(callUuid: string): number {
  const digits = callUuid.replaceAll('-', '')
  const parts = [digits.slice(0, 8), digits.slice(8, 16), digits.slice(16, 24), digits.slice(24)]
  const hash = parts.reduce((sum, part) => sum ^ Number.parseInt(part, 16), 0)
  return Math.abs(hash % MAX_ID)
}
