// A switchboard as the editor draws it: nodes, each with the settings of its type, and what leads from one to another.
import { type KnownNodeType, NODE_TYPE_TO_KIND_MAP } from './node-types'

export interface Option {
  /** Made once. It is the handle of its output, too, so that the others keep theirs when one goes. */
  id: string
  /** The record that was read from the document. */
  stored?: Settings
}

export type Settings = Record<string, unknown>

/** The settings of each type; `null` is "not chosen". */
export interface NodeSettings {
  start: object
  transfer: { extensionId: string | null }
  transfer_and_continue: { extensionId: string | null; timeout: number | null }
  /** The first of them rings first. */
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
    /** The key that the caller presses. */
    options: (Option & { digit: string })[]
  }
  webhook: { url: string | null }
  interactive_webhook: {
    url: string | null
    allowExtensionAsOption: boolean
    /** What the webhook answers. */
    options: (Option & { value: string })[]
  }
  sms_notification: {
    messageType: SmsMessageType
    message: string | null
    /** Separated by commas. */
    phoneNumber: string | null
    autoReplyToCaller: boolean
    /** A number, or the id of a message group, which stands for its primary one. */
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
  /** The greeting is one of `VoicemailGreeting`, the number of an extension's own, or the id of a sound clip. */
  leave_voicemail: { extensionId: string | null; soundClipId: string; soundClipUuid: string | null }
  /** With a star: "*35". None is the switch of the whole PBX. */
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
    /** In per cent. */
    options: (Option & { weight: number })[]
  }
  change_caller_id: {
    newCallerId: string | null
    newCallerIdOption: 'six_char' | 'replace_caller'
    minimized: boolean
  }
  ai_agent_v1: { agentId: string | null }
}

export const SMS_MESSAGE_TYPES = ['Missed call', 'Incoming call', 'Voicemail', 'Custom'] as const
export type SmsMessageType = (typeof SMS_MESSAGE_TYPES)[number]

export const VoicemailGreeting = {
  DefinedByExtension: 'defined_by_extension',
  SystemGenerated: 'system_generated',
  None: 'no_greeting',
} as const

/** The service fills the braces. */
export const SMS_MESSAGE_PRESETS: Record<SmsMessageType, string> = {
  'Missed call': 'Missed call from {CALLER_ID}-{CALLER_NUMBER}',
  'Incoming call': 'Incoming call from {CALLER_ID}-{CALLER_NUMBER}',
  Voicemail: '{CALLER_ID}-{CALLER_NUMBER} went to Voicemail',
  Custom: '',
}

/** What a stored node holds that no screen changes. */
export interface KeptFromStored {
  /** What the user leaves unchanged is written as it is here. */
  settings?: Settings
  width?: string
  height?: string
  /** In which order its outputs stood. */
  outputs?: string[]
  /** The labels of connectors that stood there without a connection. */
  openOutputs?: string[]
  openInput?: string
}

interface OfEveryNode {
  kept?: KeptFromStored
  /** By the field that is at fault, until somebody changes the node. */
  validationErrors?: Record<string, string>
}

type NodeData<Type extends KnownNodeType> = NodeSettings[Type] & OfEveryNode

interface Place {
  /** The type, a hyphen, and the id that is stored. */
  id: string
  position: { x: number; y: number }
}

/** A kind that this version doesn't know. It is shown and kept, but not saved. */
export interface UnknownNode extends Place {
  type: 'unknown'
  data: OfEveryNode & { kind: string; settings: Settings }
}

export interface NodeOf<Type extends KnownNodeType> extends Place {
  type: Type
  data: NodeData<Type>
}
export type KnownNode = { [Type in KnownNodeType]: NodeOf<Type> }[KnownNodeType]
export type FlowNode = KnownNode | UnknownNode

export interface FlowEdge {
  id: string
  source: string
  target: string
  /** A fixed handle, the id of an option, or none for the only output. */
  sourceHandle: string | null
  label?: string
}

export interface FlowData {
  nodes: FlowNode[]
  edges: FlowEdge[]
}

export const EMPTY_FLOW: FlowData = { nodes: [], edges: [] }

/** As the stored document calls it. */
export function getKind(node: FlowNode): string {
  return node.type === 'unknown' ? node.data.kind : NODE_TYPE_TO_KIND_MAP[node.type]
}

export function createEdge(edge: Omit<FlowEdge, 'id'>): FlowEdge {
  return { ...edge, id: [edge.source, edge.sourceHandle, edge.target].filter(Boolean).join('-') }
}

export function groupEdges(edges: readonly FlowEdge[], by: 'source' | 'target'): Map<string, FlowEdge[]> {
  const groups = new Map<string, FlowEdge[]>()
  for (const edge of edges) {
    const group = groups.get(edge[by])
    if (group) group.push(edge)
    else groups.set(edge[by], [edge])
  }
  return groups
}

/** What is stored as the id of a node: what follows its type. */
export function toStoredNodeId(editorId: string): string {
  return editorId.slice(editorId.lastIndexOf('-') + 1) || editorId
}
