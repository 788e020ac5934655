/** Whether a caller's name is the mark of a call that the user started from another screen: `C2C-15550100199`. */
export function isClickToCallId(text: string): boolean {
  return /^C2C-\+?[1-9]\d{1,14}$/.test(text)
}
