import { type RoutingIssue, validateRoutingSpec } from './flow/check-routing'
import { parseSwitchboardData } from './flow/read-switchboard'
import { convertFlowToRouting } from './flow/write-routing'

/** Reads and writes a stored document like the editor, and returns the errors that would prevent saving it. */
export function validateStoredSwitchboard(stored: unknown): RoutingIssue[] {
  return validateRoutingSpec(convertFlowToRouting(parseSwitchboardData(stored).flow, [])).errors
}
