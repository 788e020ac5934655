/** A number to call, with its contact if that is known. */
export type CallTarget = string | { contactNumber: { number: string }; contact: { id: number; name: string } }

export function getCallTargetNumber(callee: CallTarget): string {
  return typeof callee === 'string' ? callee : callee.contactNumber.number
}
