// The types of nodes. Each has a name in the editor, and a "kind" in the stored document.

const SwitchboardNodeType = {
  Transfer: 'transfer',
  TransferAndContinue: 'transfer_and_continue',
  SmsNotification: 'sms_notification',
  Webhook: 'webhook',
  InteractiveWebhook: 'interactive_webhook',
  CallDistribution: 'call_distribution',
  AutoAttendant: 'auto_attendant',
  ExternalTransfer: 'external_transfer',
  LeaveVoicemail: 'leave_voicemail',
  Schedule: 'schedule',
  DayNight: 'day_night',
  DialByName: 'dial_by_name',
  SoundClip: 'sound_clip',
  FaxDetect: 'fax_detect',
  Wait: 'wait',
  HangUp: 'hang_up',
  JumpToSwitchboard: 'jump_to_switchboard',
  ConferenceRoom: 'conference_room',
  Queue: 'queue',
  TransferAndRollover: 'transfer_and_rollover',
  ChangeCallerId: 'change_caller_id',
  AiAgentV1: 'ai_agent_v1',
} as const
type SwitchboardNodeType = (typeof SwitchboardNodeType)[keyof typeof SwitchboardNodeType]

export type KnownNodeType = 'start' | SwitchboardNodeType

/** All kinds of nodes, in the order of the stored document. */
export const ROUTING_KIND_ORDER = [
  'start_node',
  'simple_dial',
  'direct_line',
  'call_distribution',
  'auto_attendant',
  'external_number',
  'ai_agent_v1',
  'leave_voicemail',
  'schedule',
  'day_night',
  'dial_name',
  'sound_clip',
  'wait',
  'hang_up',
  'jump_to_dial_plan',
  'conference_room',
  'queue',
  'transfer_rollover',
  'change_caller_id',
  'webhook',
  'fax_detect',
  'interactive_webhook',
  'sms',
] as const
type StoredKind = (typeof ROUTING_KIND_ORDER)[number]

export const NODE_TYPE_TO_KIND_MAP: Record<KnownNodeType, StoredKind> = {
  start: 'start_node',
  transfer: 'direct_line',
  transfer_and_continue: 'simple_dial',
  transfer_and_rollover: 'transfer_rollover',
  queue: 'queue',
  hang_up: 'hang_up',
  schedule: 'schedule',
  auto_attendant: 'auto_attendant',
  webhook: 'webhook',
  interactive_webhook: 'interactive_webhook',
  sms_notification: 'sms',
  external_transfer: 'external_number',
  leave_voicemail: 'leave_voicemail',
  day_night: 'day_night',
  dial_by_name: 'dial_name',
  sound_clip: 'sound_clip',
  fax_detect: 'fax_detect',
  wait: 'wait',
  jump_to_switchboard: 'jump_to_dial_plan',
  conference_room: 'conference_room',
  call_distribution: 'call_distribution',
  change_caller_id: 'change_caller_id',
  ai_agent_v1: 'ai_agent_v1',
}

export const KNOWN_NODE_TYPES = Object.keys(NODE_TYPE_TO_KIND_MAP) as KnownNodeType[]

const TYPES_BY_KIND = new Map<string, KnownNodeType>([
  ...KNOWN_NODE_TYPES.map((type): [string, KnownNodeType] => [NODE_TYPE_TO_KIND_MAP[type], type]),
  // The oldest documents use this kind for transfers.
  ['transfer', SwitchboardNodeType.Transfer],
])

/** Returns the editor's name for a stored kind, or `undefined` if a newer version may have added the kind. */
export function findNodeTypeNameByKind(kind: string): KnownNodeType | undefined {
  return TYPES_BY_KIND.get(kind)
}

export type NodeHandlePosition = 'Right' | 'TopRight' | 'BottomRight' | 'TopLeft' | 'Left'

interface FixedHandle {
  handle: string
  anchor: NodeHandlePosition
  /** The label in the stored document. */
  label: string
}

const ON_TIMEOUT: FixedHandle = { handle: 'onTimeout', anchor: 'TopRight', label: 'On Timeout' }
const ON_INVALID: FixedHandle = { handle: 'onInvalid', anchor: 'TopLeft', label: 'On Invalid' }

/** The outputs with fixed names, which exist even without a connection. */
const FIXED_HANDLES_BY_KIND: { [Kind in StoredKind]?: readonly FixedHandle[] } = {
  schedule: [
    { handle: 'whenOpen', anchor: 'TopRight', label: 'Open' },
    { handle: 'whenClosed', anchor: 'Right', label: 'Closed' },
    { handle: 'holiday', anchor: 'BottomRight', label: 'Holiday' },
  ],
  day_night: [
    { handle: 'whenOpen', anchor: 'TopRight', label: 'When Open' },
    { handle: 'whenClosed', anchor: 'BottomRight', label: 'When Closed' },
  ],
  queue: [ON_TIMEOUT, { handle: 'onEscape', anchor: 'BottomRight', label: 'On Escape' }],
  transfer_rollover: [
    { handle: 'noAnswer', anchor: 'TopRight', label: 'No Answer' },
    { handle: 'busy', anchor: 'BottomRight', label: 'Busy' },
  ],
  auto_attendant: [ON_TIMEOUT, ON_INVALID],
  interactive_webhook: [ON_TIMEOUT, ON_INVALID],
  ai_agent_v1: [{ handle: 'onError', anchor: 'Right', label: 'On Error' }],
}

/** The only output of a node that finds extensions by name. It is stored only if it is connected. */
export const DIAL_BY_NAME_FIXED_HANDLE: FixedHandle = {
  handle: 'invalid',
  anchor: 'Right',
  label: 'Invalid',
}

/** Nodes whose outputs are options that the user adds. */
export const OPTION_KINDS: readonly string[] = ['call_distribution', 'auto_attendant', 'interactive_webhook']

/** Nodes at which the path of a call ends. */
export const TERMINAL_NODE_KINDS: readonly string[] = [
  'direct_line',
  'leave_voicemail',
  'hang_up',
  'jump_to_dial_plan',
  'conference_room',
]

const FIXED_HANDLES = new Map<string, readonly FixedHandle[]>(Object.entries(FIXED_HANDLES_BY_KIND))

export function getFixedNodeHandles(kind: string): readonly FixedHandle[] {
  return FIXED_HANDLES.get(kind) ?? []
}
