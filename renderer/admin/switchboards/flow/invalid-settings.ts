// Finds the settings that are missing or invalid, and must be corrected before a switchboard is saved.
import { toDialableNumber } from '@/core/formats/phone-numbers'
import { type FlowData, type FlowNode, groupFlowEdges } from './flow'

export interface InvalidNodeSetting {
  node: FlowNode
  field: string
  message: 'generic' | 'numberLength' | 'messageLength' | 'recipientLength'
}

interface DigitLimits {
  min: number
  max: number
}

const PHONE_DIGIT_LIMITS: DigitLimits = { min: 10, max: 11 }
const UK_PHONE_DIGIT_LIMITS: DigitLimits = { min: 10, max: 15 }

export function getPhoneDigitLimits(apiEnvironment: string | undefined): DigitLimits {
  return apiEnvironment === 'production_uk' ? UK_PHONE_DIGIT_LIMITS : PHONE_DIGIT_LIMITS
}

/** Returns the number to store for an external transfer. A country code 1 is kept if it was entered. */
export function toTransferNumber(text: string): string {
  const number = toDialableNumber(text)
  // British numbers start with 0. A 1 before them belongs to a label.
  const hasCountryCode = !number.startsWith('0') && text.replace(/\D/g, '').startsWith(`1${number}`)
  return hasCountryCode ? `1${number}` : number
}

export function isPhoneLengthValid(value: string, { min, max }: DigitLimits): boolean {
  const count = toDialableNumber(value).replace(/\D/g, '').length
  return count >= min && count <= max
}

/** Returns whether all numbers in a list with commas have 3 to 20 digits. An empty list is valid. */
export function areRecipientNumbersValid(text: string | null): boolean {
  return (text ?? '').split(',').every(number => {
    const count = number.replace(/\D/g, '').length
    return number.trim() === '' || (count >= 3 && count <= 20)
  })
}

export const MAX_SMS_NODE_MESSAGE_LENGTH = 1000

export function findInvalidNodeSettings({ nodes }: FlowData, limits: DigitLimits): InvalidNodeSetting[] {
  return nodes.flatMap(node => {
    const missing = findMissing(node, limits)
    return missing ? [{ node, ...missing }] : []
  })
}

function findMissing(node: FlowNode, limits: DigitLimits): Omit<InvalidNodeSetting, 'node'> | undefined {
  switch (node.type) {
    case 'change_caller_id':
      return node.data.newCallerId?.trim() ? undefined : { field: 'newCallerId', message: 'generic' }
    case 'external_transfer': {
      const { phoneNumber } = node.data
      if (!phoneNumber?.trim()) return { field: 'phoneNumber', message: 'generic' }
      return isPhoneLengthValid(phoneNumber, limits)
        ? undefined
        : { field: 'phoneNumber', message: 'numberLength' }
    }
    case 'sms_notification':
      if (!node.data.message?.trim()) return { field: 'message', message: 'generic' }
      if (node.data.message.length > MAX_SMS_NODE_MESSAGE_LENGTH)
        return { field: 'message', message: 'messageLength' }
      if (node.data.autoReplyToCaller) return undefined
      if (!node.data.phoneNumber?.trim()) return { field: 'phoneNumber', message: 'generic' }
      return areRecipientNumbersValid(node.data.phoneNumber)
        ? undefined
        : { field: 'phoneNumber', message: 'recipientLength' }
    case 'ai_agent_v1':
      return node.data.agentId ? undefined : { field: 'agentId', message: 'generic' }
    default:
      return undefined
  }
}

/** Returns the nodes that calls can reach. */
export function findReachableNodes({ nodes, edges }: FlowData): FlowNode[] {
  const edgesBySource = groupFlowEdges(edges, 'source')
  const reachedIds = new Set<string>()
  const pendingIds = nodes.filter(({ type }) => type === 'start').map(({ id }) => id)
  for (let id = pendingIds.pop(); id !== undefined; id = pendingIds.pop()) {
    if (reachedIds.has(id)) continue
    reachedIds.add(id)
    pendingIds.push(...(edgesBySource.get(id) ?? []).map(({ target }) => target))
  }
  return nodes.filter(({ id }) => reachedIds.has(id))
}

/** Returns the schedule nodes without a schedule that calls can reach. */
export function findUnconfiguredScheduleNodes(flow: FlowData): { nodeId: string }[] {
  return findReachableNodes(flow)
    .filter(node => node.type === 'schedule' && !node.data.scheduleId)
    .map(({ id }) => ({ nodeId: id }))
}
