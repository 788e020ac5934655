// Values that the service uses in the records of calls and faxes.

export const CallResult = {
  Answered: 'answered',
  External: 'external',
  Hangup: 'hangup',
  Rejected: 'rejected',
  Unknown: 'unknown',
  Voicemail: 'voicemail',
} as const
/**
 * The union of the values above, such as `'answered'`, so plain strings from a record fit without
 * the constant.
 */
export type CallResult = (typeof CallResult)[keyof typeof CallResult]

/**
 * Only these two count: `Hangup` and `Unknown` don't, so a result added above is not missed until
 * it is named here.
 */
export function isMissedCallResult(result: CallResult): boolean {
  return result === CallResult.Rejected || result === CallResult.Voicemail
}

export const CallDirection = { Inbound: 'inbound', Outbound: 'outbound', Internal: 'internal' } as const
export type CallDirection = (typeof CallDirection)[keyof typeof CallDirection]

/**
 * Unlike calls, faxes have no internal direction, so the two types aren't interchangeable.
 */
export const FaxDirection = { Inbound: 'inbound', Outbound: 'outbound' } as const
export type FaxDirection = (typeof FaxDirection)[keyof typeof FaxDirection]

export const FaxStatus = { Succeeded: 'succeeded', Failed: 'failed', Pending: 'pending' } as const
export type FaxStatus = (typeof FaxStatus)[keyof typeof FaxStatus]
