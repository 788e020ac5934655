/** The keys of a phone, in the order of its keypad. */
export const DTMF_KEYS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '*', '0', '#'] as const

export function isDtmfKey(key: string): boolean {
  return DTMF_KEYS.some(known => known === key)
}
