/** Returns whether a caller name marks a call that the user started by click-to-call, such as `C2C-15550100199`. */
export function isClickToCallId(text: string): boolean {
  return /^C2C-\+?[1-9]\d{1,14}$/.test(text)
}
