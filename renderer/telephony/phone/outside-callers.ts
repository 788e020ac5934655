import type { PhoneCall } from '../../../bridge/calls'
import { findLineName } from './actions/names'

/**
 * Returns whether a caller from outside the office waits to be served, for example a patient. People whom the user has
 * dialed don't count.
 */
export function isOutsideCaller({ isUnparked, direction, number }: PhoneCall): boolean {
  return isUnparked === true || (direction === 'inbound' && findLineName(number) === undefined)
}
