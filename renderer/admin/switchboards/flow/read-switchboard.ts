// Reads a stored switchboard in any of the formats that the editor supports.
import { EMPTY_FLOW, type FlowData } from './flow'
import { parsePythonLiteral } from './parse-python-literal'
import { convertRoutingToFlow } from './read-routing'
import { convertStoredGraphToFlow } from './read-stored-graph'

interface StoredFlow {
  flow: FlowData
  /** Whether the editor can't read all of the document. Saving would delete the rest. */
  isOldFormat: boolean
}

/** Never throws. A document that can't be read completely is reported as an old format, with an empty flow. */
export function parseSwitchboardData(stored: unknown): StoredFlow {
  const isBlank = stored == null || (typeof stored === 'string' && stored.trim() === '')
  if (isBlank) return { flow: EMPTY_FLOW, isOldFormat: false }
  try {
    const document = typeof stored === 'string' ? parseText(stored) : structuredClone(stored)
    const flow = convertStoredGraphToFlow(document) ?? convertRoutingToFlow(document)
    if (flow) return { flow, isOldFormat: false }
  } catch (error) {
    console.warn('A switchboard could not be read:', error)
  }
  return { flow: EMPTY_FLOW, isOldFormat: true }
}

function parseText(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch (error) {
    if (!text.trim().startsWith('[')) throw error
    return parsePythonLiteral(text)
  }
}
