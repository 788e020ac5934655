// Checks whether a switchboard can be saved, and formats the errors for the user.
import type { TFunction } from 'i18next'
import { getApiEnvironment } from '@/core/platform/environment'
import { createFlowIndex } from '../drawing/flow-index'
import { type RoutingIssue, validateRoutingSpec } from '../flow/check-routing'
import { type FlowData, type FlowNode, getStoredNodeKind } from '../flow/flow'
import {
  findInvalidNodeSettings,
  findReachableNodes,
  findUnconfiguredScheduleNodes,
  getPhoneDigitLimits,
  type InvalidNodeSetting,
} from '../flow/invalid-settings'
import { getNodeExtensionIds, type TextSenderGroup } from '../flow/node-settings'
import { getFixedNodeHandles } from '../flow/node-types'
import {
  convertFlowToRouting,
  type FixedOutputConflict,
  findFixedHandleConflicts,
  type SwitchboardRouting,
} from '../flow/write-routing'
import { formatNodeName, formatNodeType } from '../nodes/node-names'

type CheckResult =
  { routing: SwitchboardRouting } | { reason: string; errors?: ReadonlyMap<string, Record<string, string>> }

const MAX_ISSUES = 5

/** The types of nodes that send calls to an extension. They can't be saved without an extension. */
const TYPES_WITH_EXTENSION: readonly FlowNode['type'][] = [
  'transfer',
  'transfer_and_continue',
  'transfer_and_rollover',
  'queue',
  'conference_room',
  'jump_to_switchboard',
  'leave_voicemail',
]

interface CheckContext {
  t: TFunction
  scheduleNames: ReadonlyMap<string, string>
  /** The ids of extensions that no longer exist. */
  deletedExtensions: ReadonlySet<number>
}

/** Returns the document to save, or why the flow can't be saved. `errors` contains messages by node id and field. */
export function validateAndConvertFlow(
  flow: FlowData,
  messagingGroups: readonly TextSenderGroup[],
  { t, scheduleNames, deletedExtensions }: CheckContext,
): CheckResult {
  const [conflict] = findFixedHandleConflicts(flow)
  if (conflict) return { reason: describeRouteConflict(conflict, { t, scheduleNames }) }
  const schedules = findUnconfiguredScheduleNodes(flow)
  if (schedules.length > 0) {
    const text = schedules.length === 1 ? 'description' : 'descriptionPlural'
    const scheduleId = t('switchboard.validation.requiredField.generic')
    return {
      reason: t(`switchboard.edit.unconfiguredSchedule.${text}`, { count: schedules.length }),
      errors: new Map(schedules.map(({ nodeId }) => [nodeId, { scheduleId }])),
    }
  }
  const missing = findInvalidNodeSettings(flow, getPhoneDigitLimits(getApiEnvironment()))
  const reachableNodes = findReachableNodes(flow)
  const nodeErrors = [
    ...reachableNodes
      .filter(node => getNodeExtensionIds(node).some(id => deletedExtensions.has(Number(id))))
      .map(node => ({ node, field: 'extension', message: t('switchboard.core.extensionDeleted') })),
    ...reachableNodes
      .filter(node => TYPES_WITH_EXTENSION.includes(node.type) && getNodeExtensionIds(node).length === 0)
      .map(node => ({
        node,
        field: 'extension',
        message: t('switchboard.validation.requiredField.generic'),
      })),
    ...missing.map(setting => ({ ...setting, message: formatMissingSetting(t, setting) })),
  ]
  const [first] = nodeErrors
  if (first) {
    const { message } = first
    const node = formatNodeName(t, first.node, createFlowIndex(flow).findNumber(first.node.id))
    return {
      reason: t('switchboard.edit.save.requiredFieldError', { node, message }),
      errors: new Map(
        nodeErrors.map(nodeError => [nodeError.node.id, { [nodeError.field]: nodeError.message }]),
      ),
    }
  }
  try {
    const routing = convertFlowToRouting(flow, messagingGroups)
    const { errors } = validateRoutingSpec(routing)
    return errors.length === 0 ? { routing } : { reason: formatIssues(t, errors) }
  } catch (error) {
    return { reason: error instanceof Error ? error.message : String(error) }
  }
}

function formatMissingSetting(t: TFunction, { message }: InvalidNodeSetting): string {
  return message === 'messageLength' || message === 'recipientLength'
    ? t(`switchboard.nodes.smsNotification.${message}`)
    : t(`switchboard.validation.requiredField.${message}`)
}

function formatIssues(t: TFunction, issues: readonly RoutingIssue[]): string {
  const lines = issues.slice(0, MAX_ISSUES).map(({ nodeId, nodeKind, field, message, messageKey }) => {
    const location = nodeId
      ? t('switchboard.validation.atNode', { nodeId, nodeKind: nodeKind ?? 'unknown' })
      : nodeKind && t('switchboard.validation.atKind', { nodeKind })
    const text = messageKey ? t(`switchboard.validation.spec.${messageKey}`) : message
    return [location, field && t('switchboard.validation.atField', { field }), text].filter(Boolean).join(' ')
  })
  const rest = issues.length - lines.length
  return [
    t('switchboard.validation.failed'),
    ...lines,
    ...(rest > 0 ? [t('switchboard.validation.more', { count: rest })] : []),
  ].join('\n')
}

/** Returns a message that names the output with several connections. */
export function describeRouteConflict(
  { node, handle }: FixedOutputConflict,
  { t, scheduleNames }: { t: TFunction; scheduleNames: ReadonlyMap<string, string> },
): string {
  const schedule = node.type === 'schedule' && scheduleNames.get(node.data.scheduleId ?? '')
  const fixed = getFixedNodeHandles(getStoredNodeKind(node)).find(other => other.handle === handle)
  const key = ROUTE_KEYS[`${getStoredNodeKind(node)}.${handle}`]
  return t('switchboard.edit.routeConflict.description', {
    node: schedule || formatNodeType(t, node),
    route: key ? t(key) : (fixed?.label ?? handle),
  })
}

const ON_TIMEOUT = 'switchboard.nodes.transfer.onTimeout'
const ON_INVALID = 'switchboard.nodes.transfer.onInvalid'
const ROUTES = {
  'schedule.whenOpen': 'switchboard.nodes.schedule.open',
  'schedule.whenClosed': 'switchboard.nodes.schedule.closed',
  'schedule.holiday': 'switchboard.nodes.schedule.holiday',
  'day_night.whenOpen': 'switchboard.nodes.dayNight.whenOpen',
  'day_night.whenClosed': 'switchboard.nodes.dayNight.whenClosed',
  'queue.onTimeout': ON_TIMEOUT,
  'queue.onEscape': 'switchboard.nodes.queue.onEscape',
  'auto_attendant.onTimeout': ON_TIMEOUT,
  'auto_attendant.onInvalid': ON_INVALID,
  'interactive_webhook.onTimeout': ON_TIMEOUT,
  'interactive_webhook.onInvalid': ON_INVALID,
  'transfer_rollover.noAnswer': 'switchboard.nodes.transferAndRollover.noAnswer',
  'transfer_rollover.busy': 'switchboard.nodes.transferAndRollover.busy',
  'ai_agent_v1.onError': 'switchboard.nodes.aiAgent.onError',
} as const
const ROUTE_KEYS: Record<string, (typeof ROUTES)[keyof typeof ROUTES]> = ROUTES
