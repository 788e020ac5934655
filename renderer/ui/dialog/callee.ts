/** A number to call, with its contact if that is known. */
export type Callee = string | { contactNumber: { number: string }; contact: { id: number; name: string } }

export function getCalleeNumber(callee: Callee): string {
  return typeof callee === 'string' ? callee : callee.contactNumber.number
}
