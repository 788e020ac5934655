// The initial switchboards: one of an ordinary office, one with every type of node, a large one, and the formats of
// older versions.
import { createSwitchboardDocument } from './documents'

const id = (index: number) => 1_700_000_000_000 + index
const option = (node: number, index: number) => `${id(node)}_option-${3_000_000_000_000 + index}`

export const EVERYDAY_SWITCHBOARD_DOCUMENT = createSwitchboardDocument([
  { kind: 'start_node', id: 1, at: [0, 200], to: { Drag: id(1) } },
  {
    kind: 'schedule',
    id: id(1),
    at: [260, 200],
    html: { schedule_id: '1' },
    to: { Open: id(2), Closed: id(4), Holiday: id(4) },
  },
  {
    kind: 'auto_attendant',
    id: id(2),
    at: [620, 60],
    html: {
      children: [{}, { id: option(2, 1), press_id: '1' }, { id: option(2, 2), press_id: '2' }],
    },
    to: { 0: id(3), 1: id(5), 'On Timeout': id(3) },
  },
  { kind: 'queue', id: id(3), at: [980, 0], html: { queue_id: '1006' }, to: { 'On Timeout': id(4) } },
  { kind: 'leave_voicemail', id: id(4), at: [1340, 320], html: { extension_id: '1020' } },
  { kind: 'direct_line', id: id(5), at: [980, 320], html: { line_id: '1004' } },
])

/** Contains each type of node once, with changed settings. */
export const SWITCHBOARD_WITH_ALL_NODE_KINDS = createSwitchboardDocument([
  { kind: 'start_node', id: 1, at: [0, 0], to: { Drag: id(11) } },
  {
    kind: 'simple_dial',
    id: id(11),
    at: [300, 0],
    html: { extension_id: '1001', timeout: '25' },
    to: { Drag: id(12) },
  },
  {
    kind: 'call_distribution',
    id: id(12),
    at: [600, 0],
    html: {
      children: [{}, { id: option(12, 1), weight_id: '70' }, { id: option(12, 2), weight_id: '30' }],
    },
    to: { 0: id(13), 1: id(14) },
  },
  {
    kind: 'auto_attendant',
    id: id(13),
    at: [900, 0],
    html: { children: [{}, { id: option(13, 1), press_id: '9' }], repeat_times: '2' },
    to: { 0: id(15), 'On Invalid': id(13) },
  },
  {
    kind: 'interactive_webhook',
    id: id(14),
    at: [900, 500],
    html: {
      iwebhook_url: 'https://hooks.example/route',
      children: [{}, { id: option(14, 1), option_id: '1' }],
    },
    to: { 0: id(16) },
  },
  { kind: 'wait', id: id(15), at: [1200, 0], html: { duration: '8' }, to: { Drag: id(17) } },
  {
    kind: 'fax_detect',
    id: id(16),
    at: [1200, 500],
    html: { fax_extension_id: '1012' },
    to: { Drag: id(18) },
  },
  { kind: 'schedule', id: id(17), at: [1500, 0], html: { schedule_id: '1' }, to: { Open: id(19) } },
  { kind: 'day_night', id: id(18), at: [1500, 500], html: { choice_id: '31' }, to: { 'When Open': id(20) } },
  { kind: 'queue', id: id(19), at: [1800, 0], html: { queue_id: '1006' }, to: { 'On Escape': id(21) } },
  {
    kind: 'transfer_rollover',
    id: id(20),
    at: [1800, 500],
    html: { transfer_rollover_id: '1001', extensions: ['1001', '1002'], timeout: '30' },
    to: { Busy: id(22), 'No Answer': id(23) },
  },
  {
    kind: 'change_caller_id',
    id: id(21),
    at: [2100, 0],
    html: { new_caller_id: "Anna's line", new_caller_id_option: 'replace_caller' },
    to: { Drag: id(24) },
  },
  { kind: 'sound_clip', id: id(22), at: [2100, 500], html: { sound_clip_id: '1' }, to: { Drag: id(25) } },
  {
    kind: 'dial_name',
    id: id(23),
    at: [2100, 900],
    html: { lookup_id: 'username', sort_order: 'last_name' },
    to: { Invalid: id(26) },
  },
  {
    kind: 'external_number',
    id: id(24),
    at: [2400, 0],
    html: { number: '2025550188', pass_through_caller_id: false, phone_number_id: '1' },
    to: { Drag: id(27) },
  },
  {
    kind: 'webhook',
    id: id(25),
    at: [2400, 500],
    html: { webhook_id: String(id(25)), notify_url: 'https://hooks.example/called' },
    to: { Drag: id(28) },
  },
  {
    kind: 'sms',
    id: id(26),
    at: [2400, 900],
    html: {
      option: '4',
      message: 'A caller looked for a name.',
      sms_recipient: '2025550199',
      sms_number: '+12025550101',
    },
    to: { Drag: id(29) },
  },
  {
    kind: 'ai_agent_v1',
    id: id(27),
    at: [2700, 0],
    html: { agent_id: 'agent-1' },
    to: { 'On Error': id(30) },
  },
  { kind: 'direct_line', id: id(28), at: [2700, 500], html: { line_id: '1002' } },
  {
    kind: 'leave_voicemail',
    id: id(29),
    at: [2700, 900],
    html: { extension_id: '1003', message_type: '-2' },
  },
  { kind: 'hang_up', id: id(30), at: [3000, 0] },
  { kind: 'jump_to_dial_plan', id: id(31), at: [3000, 500], html: { dial_plan_id: '1080' } },
  { kind: 'conference_room', id: id(32), at: [3000, 900], html: { conference_room_id: '1011' } },
])

const COLUMNS = 20

/** Creates a chain of `wait` and `queue` nodes. */
export function createLargeSwitchboardDocument(count: number): object[] {
  return createSwitchboardDocument([
    { kind: 'start_node', id: 1, at: [-300, 0], to: { Drag: id(100) } },
    ...Array.from({ length: count - 1 }, (_, index) => ({
      kind: index % 3 === 0 ? 'queue' : 'wait',
      id: id(100 + index),
      at: [(index % COLUMNS) * 320, Math.floor(index / COLUMNS) * 320] as [number, number],
      to: index < count - 2 ? { [index % 3 === 0 ? 'On Timeout' : 'Drag']: id(101 + index) } : {},
    })),
  ])
}

/** Formats a value as a Python literal. */
export function toPythonLiteral(value: unknown): string {
  if (value === null) return 'None'
  if (typeof value === 'boolean') return value ? 'True' : 'False'
  if (typeof value === 'string') return value.includes("'") ? JSON.stringify(value) : `'${value}'`
  if (Array.isArray(value)) return `[${value.map(toPythonLiteral).join(', ')}]`
  if (typeof value === 'object') {
    return `{${Object.entries(value)
      .map(([key, entry]) => `'${key}': ${toPythonLiteral(entry)}`)
      .join(', ')}}`
  }
  return String(value)
}

export const PHP_SERIALIZED_SWITCHBOARD =
  'a:1:{s:5:"start";a:2:{s:4:"kind";s:10:"simple_dial";s:2:"to";i:1004;}}'
