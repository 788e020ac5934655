import { type Finding, validateRoutingSpec } from './flow/check-routing'
import { parseSwitchboardData } from './flow/read-switchboard'
import { convertFlowToRouting } from './flow/write-routing'

/** The way of a document through the editor, from the service and back to it: what would stand in its way. */
export function rewriteSwitchboard(stored: unknown): Finding[] {
  return validateRoutingSpec(convertFlowToRouting(parseSwitchboardData(stored).flow, [])).errors
}
