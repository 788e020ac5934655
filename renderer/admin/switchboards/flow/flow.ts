// A switchboard in the editor: nodes with the settings of their type, and the connections between them.
import { type KnownNodeType, NODE_TYPE_TO_KIND_MAP } from './node-types'

export interface NodeOption {
  /** Also the handle of the option's output. Never changes, so other options stay connected if one is removed. */
  id: string
  /** The option as it was read from the document. */
  stored?: StoredSettings
}

export type StoredSettings = Record<string, unknown>

/** The settings of each type of node. `null` means that nothing is selected. */
export interface NodeSettingsByType {
  start: object
  transfer: { extensionId: string | null }
  transfer_and_continue: { extensionId: string | null; timeout: number | null }
  /** In the order in which they ring. */
  transfer_and_rollover: { extensions: string[]; timeout: number | null }
  queue: { queueId: string | null; maxWaitTime: string | null }
  hang_up: object
  schedule: { scheduleId: string | null; scheduleUuid: string | null }
  auto_attendant: {
    soundClipId: string | null
    soundClipUuid: string | null
    timeout: number | null
    repeatTimes: number
    allowExtensionDialing: boolean
    /** `digit` is the key that the caller presses. */
    options: (NodeOption & { digit: string })[]
  }
  webhook: { url: string | null }
  interactive_webhook: {
    url: string | null
    allowExtensionAsOption: boolean
    /** `value` is the webhook's response that selects the option. */
    options: (NodeOption & { value: string })[]
  }
  sms_notification: {
    messageType: SmsMessageType
    message: string | null
    /** Separated by commas. */
    phoneNumber: string | null
    autoReplyToCaller: boolean
    /** A phone number, or the id of a message group, whose primary number is used. */
    sendFrom: string | null
    minimized: boolean
  }
  external_transfer: {
    phoneNumber: string | null
    timeout: number | null
    sipServer: string | null
    passThroughCallerId: boolean
    phoneNumberId: string | null
    transferCompany: string | null
    requireOneToConnect: boolean
    minimized: boolean
  }
  /** `soundClipId` is a `VoicemailGreetingType`, the number of an extension's own greeting, or a clip's id. */
  leave_voicemail: { extensionId: string | null; soundClipId: string; soundClipUuid: string | null }
  /** For example "*35". `null` is the switch of the whole PBX. */
  day_night: { toggleCode: string | null }
  dial_by_name: {
    lookupId: 'extension_name' | 'username' | null
    sortOrder: 'first_name' | 'last_name' | 'first_last_name' | null
  }
  sound_clip: { soundClipId: string | null; soundClipUuid: string | null }
  fax_detect: { faxExtensionId: string | null }
  wait: { duration: number | null; ringDuringWait: boolean }
  jump_to_switchboard: { targetSwitchboardId: string | null }
  conference_room: { conferenceRoomId: string | null }
  call_distribution: {
    timeout: number | null
    /** `weight` is the percentage of calls. */
    options: (NodeOption & { weight: number })[]
  }
  change_caller_id: {
    newCallerId: string | null
    newCallerIdOption: 'six_char' | 'replace_caller'
    minimized: boolean
  }
  ai_agent_v1: { agentId: string | null }
}

export const SMS_MESSAGE_TYPES = ['Missed call', 'Incoming call', 'Voicemail', 'Custom'] as const
/** What a text message reports. Each type has a preset text, except for `Custom`. */
export type SmsMessageType = (typeof SMS_MESSAGE_TYPES)[number]

export const VoicemailGreetingType = {
  DefinedByExtension: 'defined_by_extension',
  SystemGenerated: 'system_generated',
  None: 'no_greeting',
} as const

/** The service replaces the placeholders in braces. */
export const SMS_MESSAGE_PRESETS: Record<SmsMessageType, string> = {
  'Missed call': 'Missed call from {CALLER_ID}-{CALLER_NUMBER}',
  'Incoming call': 'Incoming call from {CALLER_ID}-{CALLER_NUMBER}',
  Voicemail: '{CALLER_ID}-{CALLER_NUMBER} went to Voicemail',
  Custom: '',
}

/** The parts of a stored node that can't be edited, or that are needed to write unchanged settings. */
export interface StoredNodeParts {
  /** The stored settings. Those that the user doesn't change are written exactly as they were. */
  settings?: StoredSettings
  width?: string
  height?: string
  /** The option ids or labels of the outputs, in their stored order. */
  outputs?: string[]
  /** The option ids or labels of the stored outputs without a connection. */
  openOutputs?: string[]
  /** The label of the stored input if it has no connection. */
  openInput?: string
}

interface CommonNodeData {
  storedParts?: StoredNodeParts
  /** The errors by field. They are removed with the next change. */
  validationErrors?: Record<string, string>
}

type NodeData<Type extends KnownNodeType> = NodeSettingsByType[Type] & CommonNodeData

interface NodePlacement {
  /** The type and the stored id, joined by a hyphen, or only `start`. */
  id: string
  position: { x: number; y: number }
}

/** A node of a kind that this version doesn't know. It is shown, but its switchboard can't be saved. */
export interface UnknownFlowNode extends NodePlacement {
  type: 'unknown'
  data: CommonNodeData & { kind: string; settings: StoredSettings }
}

export interface FlowNodeOfType<Type extends KnownNodeType> extends NodePlacement {
  type: Type
  data: NodeData<Type>
}
export type KnownFlowNode = { [Type in KnownNodeType]: FlowNodeOfType<Type> }[KnownNodeType]
export type FlowNode = KnownFlowNode | UnknownFlowNode

export interface FlowEdge {
  id: string
  source: string
  target: string
  /** A fixed handle, the id of an option, or `null` for the default output. */
  sourceHandle: string | null
  label?: string
}

export interface FlowData {
  nodes: FlowNode[]
  edges: FlowEdge[]
}

export const EMPTY_FLOW: FlowData = { nodes: [], edges: [] }

/** Returns the name that the stored document has for the type of a node. */
export function getStoredNodeKind(node: FlowNode): string {
  return node.type === 'unknown' ? node.data.kind : NODE_TYPE_TO_KIND_MAP[node.type]
}

export function createFlowEdge(edge: Omit<FlowEdge, 'id'>): FlowEdge {
  return { ...edge, id: [edge.source, edge.sourceHandle, edge.target].filter(Boolean).join('-') }
}

export function groupFlowEdges(edges: readonly FlowEdge[], by: 'source' | 'target'): Map<string, FlowEdge[]> {
  const groups = new Map<string, FlowEdge[]>()
  for (const edge of edges) {
    const group = groups.get(edge[by])
    if (group) group.push(edge)
    else groups.set(edge[by], [edge])
  }
  return groups
}

/** Returns the stored id of a node, which follows the type in the editor's id. */
export function toStoredNodeId(editorId: string): string {
  return editorId.slice(editorId.lastIndexOf('-') + 1) || editorId
}
