import { type RoutingIssue, validateRoutingSpec } from './flow/check-routing'
import { parseSwitchboardData } from './flow/read-switchboard'
import { convertFlowToRouting } from './flow/write-routing'

/** Converts a stored document as loading and saving it would, and returns the errors that would prevent saving. */
export function getStoredSwitchboardErrors(stored: unknown): RoutingIssue[] {
  return validateRoutingSpec(convertFlowToRouting(parseSwitchboardData(stored).flow, [])).errors
}
