// The settings of each type of node, from the stored document and back to it. What neither names stays as it came.
import { createOptionId } from './endpoint-ids'
import {
  type FlowNode,
  type KeptFromStored,
  type KnownNode,
  type NodeOf,
  type NodeSettings,
  type Option,
  type Settings,
  SMS_MESSAGE_PRESETS,
  SMS_MESSAGE_TYPES,
  toStoredNodeId,
  VoicemailGreeting,
} from './flow'
import type { KnownNodeType } from './node-types'
import {
  DURATION_LIMITS,
  REPEAT_LIMITS,
  readFlag,
  readText,
  readWhole,
  readWords,
  TIMEOUT_LIMITS,
  WEIGHT_LIMITS,
  writeOption,
  writeWhole,
} from './stored-values'

/** The message groups of the PBX, as far as a text message needs them. */
export interface MessagingGroup {
  id: number | string
  phone_numbers: { number: string; is_primary_sms?: boolean }[]
}

interface Writing {
  nodeId: string
  messagingGroups: readonly MessagingGroup[]
}

interface Rules<Type extends KnownNodeType> {
  /** What the node reads and writes. */
  keys?: readonly string[]
  read: (html: Settings, nodeId: string) => NodeSettings[Type]
  write?: (data: NodeSettings[Type], writing: Writing) => Settings
  /** What a new node begins with, where that is more than nothing. */
  begin?: (nodeId: string) => Partial<NodeSettings[Type]>
  /** What the document must have although no screen shows it. */
  unshown?: Settings
}

interface Translation<Type extends KnownNodeType> {
  create: (place: Place) => NodeOf<Type>
  read: (place: Place, html: Settings, kept: KeptFromStored) => NodeOf<Type>
  write: (node: NodeOf<Type>, messagingGroups: readonly MessagingGroup[]) => Settings
}

type Place = Pick<FlowNode, 'id' | 'position'>

function translate<Type extends KnownNodeType>(
  type: Type,
  { keys = [], read, write, begin, unshown }: Rules<Type>,
): Translation<Type> {
  const isOther = ([key]: [string, unknown]) => !keys.includes(key) && !OF_CONNECTIONS.test(key)
  return {
    create: place => ({ ...place, type, data: { ...read({}, place.id), ...begin?.(place.id) } }),
    read: (place, html, kept) => {
      const others = Object.fromEntries(Object.entries(html).filter(isOther))
      return { ...place, type, data: { ...read(html, place.id), kept: { ...kept, others } } }
    },
    write: ({ id, data }, messagingGroups) => ({
      ...unshown,
      ...data.kept?.others,
      ...write?.(data, { nodeId: id, messagingGroups }),
    }),
  }
}

/** What older versions noted of connections beside them. */
const OF_CONNECTIONS = /^(option-\d+|unconnected_(source|target)_endpoints)$/

const GREETINGS = [
  { code: '0', greeting: VoicemailGreeting.DefinedByExtension },
  { code: '-2', greeting: VoicemailGreeting.SystemGenerated },
  { code: '-3', greeting: VoicemailGreeting.None },
]
/** A greeting of the extension, by its number, or a sound clip. */
const OWN_GREETING = '-1'

const TRANSLATIONS: { [Type in KnownNodeType]: Translation<Type> } = {
  start: translate('start', { read: () => ({}) }),
  hang_up: translate('hang_up', { read: () => ({}), unshown: { hang_up_id: null } }),
  transfer: translate('transfer', {
    keys: ['line_id', 'extension_id'],
    read: html => ({ extensionId: readText(html.line_id) ?? readText(html.extension_id) }),
    write: ({ extensionId }) => ({ line_id: extensionId }),
  }),
  transfer_and_continue: translate('transfer_and_continue', {
    begin: () => ({ timeout: TIMEOUT_LIMITS.transfer_and_continue.default }),
    keys: ['extension_id', 'timeout'],
    read: html => ({ extensionId: readText(html.extension_id), timeout: readWhole(html.timeout) }),
    write: ({ extensionId, timeout }) => ({
      extension_id: extensionId,
      timeout: writeWhole(timeout, TIMEOUT_LIMITS.transfer_and_continue),
    }),
  }),
  transfer_and_rollover: translate('transfer_and_rollover', {
    begin: () => ({ timeout: TIMEOUT_LIMITS.transfer_and_rollover.default }),
    keys: ['transfer_rollover_id', 'extensions', 'extension_id', 'timeout'],
    read: html => {
      const several = readList(html.extensions).flatMap(id => readText(id) ?? [])
      const first = readText(html.transfer_rollover_id) ?? readText(html.extension_id)
      return {
        extensions: several.length > 0 ? several : first ? [first] : [],
        timeout: readWhole(html.timeout),
      }
    },
    write: ({ extensions, timeout }) => ({
      transfer_rollover_id: extensions[0] ?? null,
      ...(extensions.length > 1 && { extensions }),
      timeout: writeWhole(timeout, TIMEOUT_LIMITS.transfer_and_rollover),
    }),
  }),
  queue: translate('queue', {
    keys: ['queue_id', 'max_wait_time'],
    read: html => ({ queueId: readText(html.queue_id), maxWaitTime: readText(html.max_wait_time) }),
    write: ({ queueId, maxWaitTime }) => ({
      queue_id: queueId,
      ...(maxWaitTime && { max_wait_time: maxWaitTime }),
    }),
  }),
  schedule: translate('schedule', {
    keys: ['schedule_id', 'schedule_uuid'],
    read: html => {
      const scheduleId = readText(html.schedule_id)
      // Older ones wrote a zero where nothing was chosen.
      return scheduleId === '0'
        ? { scheduleId: null, scheduleUuid: null }
        : { scheduleId, scheduleUuid: readText(html.schedule_uuid) }
    },
    write: ({ scheduleId, scheduleUuid }) => ({
      schedule_id: scheduleId,
      ...(scheduleId && scheduleUuid && { schedule_uuid: scheduleUuid }),
    }),
  }),
  sound_clip: translate('sound_clip', {
    keys: ['sound_clip_id', 'sound_clip_uuid'],
    read: readSoundClip,
    write: writeSoundClip,
  }),
  auto_attendant: translate('auto_attendant', {
    begin: () => ({ timeout: TIMEOUT_LIMITS.auto_attendant.default }),
    keys: [
      'sound_clip_id',
      'sound_clip_uuid',
      'timeout',
      'line_id',
      'extension_id',
      'repeat_times',
      'allow_extension_dialing',
      'children',
    ],
    read: (html, nodeId) => ({
      ...readSoundClip(html),
      timeout: readWhole(html.timeout),
      repeatTimes: readWhole(html.repeat_times) ?? REPEAT_LIMITS.default,
      allowExtensionDialing: readFlag(html.allow_extension_dialing),
      options: readOptions(html, nodeId, 'press_id', digit => ({ digit: readText(digit) ?? '' })),
    }),
    write: ({ timeout, repeatTimes, allowExtensionDialing, options, ...clip }) => ({
      ...writeSoundClip(clip),
      timeout: writeWhole(timeout, TIMEOUT_LIMITS.auto_attendant),
      line_id: null,
      repeat_times: writeWhole(repeatTimes, REPEAT_LIMITS),
      allow_extension_dialing: allowExtensionDialing,
      children: writeOptions(options, ({ digit }) => ({ press_id: writeOption(digit) })),
    }),
  }),
  webhook: translate('webhook', {
    keys: ['webhook_id', 'notify_url'],
    read: html => ({ url: readText(html.notify_url) }),
    write: ({ url }, { nodeId }) => ({ webhook_id: toStoredNodeId(nodeId), notify_url: url }),
  }),
  interactive_webhook: translate('interactive_webhook', {
    keys: ['iwebhook_url', 'iwebhook_allow_extension_dialing', 'children'],
    read: (html, nodeId) => ({
      url: readText(html.iwebhook_url),
      allowExtensionAsOption: readFlag(html.iwebhook_allow_extension_dialing),
      options: readOptions(html, nodeId, 'option_id', value => ({ value: readText(value) ?? '' })),
    }),
    write: ({ url, allowExtensionAsOption, options }) => ({
      iwebhook_url: url,
      iwebhook_allow_extension_dialing: allowExtensionAsOption,
      children: writeOptions(options, ({ value }) => ({ option_id: writeOption(value) })),
    }),
  }),
  call_distribution: translate('call_distribution', {
    begin: nodeId => ({
      timeout: TIMEOUT_LIMITS.call_distribution.default,
      options: [1, 2].map(() => ({ id: createOptionId(nodeId), weight: 50 })),
    }),
    keys: ['timeout', 'children'],
    read: (html, nodeId) => ({
      timeout: readWhole(html.timeout),
      options: readOptions(html, nodeId, 'weight_id', weight => ({
        weight: readWhole(weight) ?? WEIGHT_LIMITS.default,
      })),
    }),
    write: ({ timeout, options }) => ({
      timeout: writeWhole(timeout, TIMEOUT_LIMITS.call_distribution),
      children: writeOptions(options, ({ weight }) => ({ weight_id: writeWhole(weight, WEIGHT_LIMITS) })),
    }),
  }),
  sms_notification: translate('sms_notification', {
    keys: ['option', 'message', 'auto_reply', 'sms_recipient', 'sms_number', 'minimized', 'send_from'],
    read: html => {
      const messageType = SMS_MESSAGE_TYPES[(readWhole(html.option) ?? 1) - 1] ?? 'Missed call'
      return {
        messageType,
        message: readWords(html.message) ?? (SMS_MESSAGE_PRESETS[messageType] || null),
        phoneNumber: readText(html.sms_recipient),
        autoReplyToCaller: readFlag(html.auto_reply),
        sendFrom: readText(html.sms_number),
        minimized: readFlag(html.minimized),
      }
    },
    write: ({ messageType, message, phoneNumber, autoReplyToCaller, sendFrom, minimized }, writing) => ({
      option: String(SMS_MESSAGE_TYPES.indexOf(messageType) + 1),
      message,
      auto_reply: Number(autoReplyToCaller),
      sms_recipient: phoneNumber,
      sms_number: findSendingNumber(sendFrom, writing.messagingGroups),
      minimized: Number(minimized),
    }),
  }),
  external_transfer: translate('external_transfer', {
    begin: () => ({ timeout: TIMEOUT_LIMITS.external_transfer.default }),
    unshown: { confirm_call_pickup: null },
    keys: [
      'number',
      'timeout',
      'sip_server',
      'pass_through_caller_id',
      'phone_number_id',
      'caller_id',
      'transfer_company',
      'press_1',
      'minimized',
    ],
    read: html => ({
      phoneNumber: readText(html.number),
      timeout: readWhole(html.timeout),
      sipServer: readText(html.sip_server),
      passThroughCallerId: html.pass_through_caller_id == null || readFlag(html.pass_through_caller_id),
      phoneNumberId: readText(html.phone_number_id) ?? readText(html.caller_id),
      transferCompany: readText(html.transfer_company),
      requireOneToConnect: html.press_1 == null || readFlag(html.press_1),
      minimized: readFlag(html.minimized),
    }),
    write: data => ({
      ...(data.phoneNumber && { number: data.phoneNumber }),
      timeout: writeWhole(data.timeout, TIMEOUT_LIMITS.external_transfer),
      sip_server: data.sipServer,
      pass_through_caller_id: data.passThroughCallerId,
      phone_number_id: data.phoneNumberId,
      transfer_company: data.transferCompany,
      press_1: Number(data.requireOneToConnect),
      minimized: Number(data.minimized),
    }),
  }),
  leave_voicemail: translate('leave_voicemail', {
    keys: ['extension_id', 'message_type', 'sound_clip_id', 'sound_clip_uuid'],
    read: html => {
      const own = readText(html.sound_clip_id)
      const coded = GREETINGS.find(({ code }) => code === readText(html.message_type))?.greeting
      return {
        extensionId: readText(html.extension_id),
        soundClipId: coded ?? own ?? VoicemailGreeting.DefinedByExtension,
        soundClipUuid: coded ? null : own && readText(html.sound_clip_uuid),
      }
    },
    write: ({ extensionId, soundClipId, soundClipUuid }) => {
      const code = GREETINGS.find(({ greeting }) => greeting === soundClipId)?.code
      return {
        extension_id: extensionId,
        message_type: code ?? OWN_GREETING,
        sound_clip_id: code ? 'null' : soundClipId,
        ...(!code && soundClipUuid && { sound_clip_uuid: soundClipUuid }),
      }
    },
  }),
  day_night: translate('day_night', {
    keys: ['choice_id', 'toggle_code', 'status'],
    read: html => {
      const code = readText(html.choice_id)
      return { toggleCode: code && `*${code}` }
    },
    write: ({ toggleCode }) => ({ choice_id: toggleCode?.replace('*', '') ?? null }),
  }),
  dial_by_name: translate('dial_by_name', {
    keys: ['lookup_id', 'sort_order'],
    read: html => {
      const lookup = readText(html.lookup_id)
      return {
        lookupId: lookup === null ? null : lookup === 'username' ? lookup : 'extension_name',
        sortOrder: SORT_ORDERS.find(order => order === html.sort_order) ?? null,
      }
    },
    write: ({ lookupId, sortOrder }) => ({ lookup_id: lookupId, sort_order: sortOrder }),
  }),
  fax_detect: translate('fax_detect', {
    keys: ['fax_extension_id', 'fax_destination'],
    read: html => ({ faxExtensionId: readText(html.fax_extension_id) ?? readText(html.fax_destination) }),
    write: ({ faxExtensionId }) => ({ fax_extension_id: faxExtensionId }),
  }),
  wait: translate('wait', {
    begin: () => ({ duration: DURATION_LIMITS.default }),
    keys: ['duration', 'ring_during_wait'],
    read: html => ({
      duration: readWhole(html.duration),
      ringDuringWait: readFlag(html.ring_during_wait),
    }),
    write: ({ duration, ringDuringWait }) => ({
      duration: writeWhole(duration, DURATION_LIMITS),
      ring_during_wait: ringDuringWait,
    }),
  }),
  jump_to_switchboard: translate('jump_to_switchboard', {
    keys: ['dial_plan_id'],
    read: html => ({ targetSwitchboardId: readText(html.dial_plan_id) }),
    write: ({ targetSwitchboardId }) => ({ dial_plan_id: targetSwitchboardId }),
  }),
  conference_room: translate('conference_room', {
    keys: ['conference_room_id'],
    read: html => ({ conferenceRoomId: readText(html.conference_room_id) }),
    write: ({ conferenceRoomId }) => ({ conference_room_id: conferenceRoomId }),
  }),
  change_caller_id: translate('change_caller_id', {
    keys: ['new_caller_id', 'new_caller_id_option', 'minimized', 'mode'],
    read: html => ({
      newCallerId: readWords(html.new_caller_id),
      newCallerIdOption: html.new_caller_id_option === 'replace_caller' ? 'replace_caller' : 'six_char',
      minimized: readFlag(html.minimized),
    }),
    write: ({ newCallerId, newCallerIdOption, minimized }) => ({
      new_caller_id: newCallerId,
      new_caller_id_option: newCallerIdOption,
      minimized: Number(minimized),
    }),
  }),
  ai_agent_v1: translate('ai_agent_v1', {
    keys: ['agent_id'],
    read: html => ({ agentId: readText(html.agent_id) }),
    write: ({ agentId }) => ({ agent_id: agentId }),
  }),
}

const SORT_ORDERS = ['first_name', 'last_name', 'first_last_name'] as const

export function createNode(type: KnownNodeType, place: Place): KnownNode {
  return TRANSLATIONS[type].create(place)
}

export function readNode(
  type: KnownNodeType,
  place: Place,
  { html, kept = {} }: { html: Settings; kept?: KeptFromStored },
): KnownNode {
  return TRANSLATIONS[type].read(place, html, kept)
}

export function writeSettings<Type extends KnownNodeType>(
  node: NodeOf<Type>,
  messagingGroups: readonly MessagingGroup[],
): Settings {
  const { write }: Translation<Type> = TRANSLATIONS[node.type]
  return write(node, messagingGroups)
}

export function listOptions(node: FlowNode): readonly Option[] {
  return 'options' in node.data ? node.data.options : []
}

function readSoundClip(html: Settings) {
  const soundClipId = readText(html.sound_clip_id)
  return { soundClipId, soundClipUuid: soundClipId && readText(html.sound_clip_uuid) }
}

function writeSoundClip({ soundClipId, soundClipUuid }: NodeSettings['sound_clip']): Settings {
  return {
    sound_clip_id: soundClipId,
    ...(soundClipId && soundClipUuid && { sound_clip_uuid: soundClipUuid }),
  }
}

function findSendingNumber(sendFrom: string | null, groups: readonly MessagingGroup[]): string | null {
  const numbers = groups.find(({ id }) => String(id) === sendFrom)?.phone_numbers ?? []
  return (numbers.find(({ is_primary_sms }) => is_primary_sms) ?? numbers[0])?.number ?? sendFrom
}

function readList(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}

/** The first child is always empty. */
function readOptions<Value extends object>(
  { children }: Settings,
  nodeId: string,
  key: string,
  read: (value: unknown) => Value,
): (Option & Value)[] {
  return readList(children)
    .slice(1)
    .filter(isSettings)
    .map(({ id, [key]: value, ...others }) => ({
      id: trimOptionId(readText(id)) ?? createOptionId(nodeId),
      ...read(value),
      ...(Object.keys(others).length > 0 && { others }),
    }))
}

function writeOptions<Value extends Option>(options: readonly Value[], write: (option: Value) => Settings) {
  return [{}, ...options.map(option => ({ ...option.others, id: option.id, ...write(option) }))]
}

/** Some older ids still carry the kind before the id of their node. */
export function trimOptionId(id: string | null): string | null {
  return id?.replace(/^.*-(?=\d+_option-)/, '') ?? null
}

export function isSettings(value: unknown): value is Settings {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
