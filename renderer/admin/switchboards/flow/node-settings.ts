// Reads and writes the settings of each type of node. A setting that the user didn't change is written as it was stored.
import { deepEqual } from '@/core/formats/deep-equal'
import { generateNodeOptionId } from './endpoint-ids'
import {
  type FlowNode,
  type FlowNodeOfType,
  type KnownFlowNode,
  type NodeOption,
  type NodeSettingsByType,
  SMS_MESSAGE_PRESETS,
  SMS_MESSAGE_TYPES,
  type StoredNodeParts,
  type StoredSettings,
  toStoredNodeId,
  VoicemailGreetingType,
} from './flow'
import type { KnownNodeType } from './node-types'
import {
  DISTRIBUTION_WEIGHT_LIMITS,
  isNonEmptyValue,
  MENU_REPEAT_LIMITS,
  NODE_TIMEOUT_LIMITS,
  readInteger,
  readStoredBoolean,
  readStoredText,
  readUntrimmedStoredText,
  toStoredIntegerText,
  WAIT_DURATION_LIMITS,
} from './stored-values'

/** The fields of a message group that text messages need. */
export interface TextSenderGroup {
  id: number | string
  phone_numbers: { number: string; is_primary_sms?: boolean }[]
}

/**
 * What a `write` rule gets besides the settings. The webhook rule stores `nodeId`, and the SMS
 * rule uses `messagingGroups` to turn a group id into a number. With an empty group list, such an
 * id stays as it is.
 */
interface WriteContext {
  nodeId: string
  messagingGroups: readonly TextSenderGroup[]
}

/**
 * Maps the settings of one type of node to their stored names. Changes are found by comparing
 * `write(read(stored))` with `write(data)`, so a detail that `read` drops or normalizes doesn't
 * count as a change, and its stored form survives.
 */
interface SettingRules<Type extends KnownNodeType> {
  /**
   * Also gets an empty record when a node is created, so it must cope with each setting being
   * absent.
   */
  read: (html: StoredSettings, nodeId: string) => NodeSettingsByType[Type]
  /** Returns every setting that the node has. One that is `undefined` gets its default, if there is one. */
  write?: (data: NodeSettingsByType[Type], context: WriteContext) => StoredSettings
  /** Returns the initial settings of a new node, where they aren't empty. */
  getInitialSettings?: (nodeId: string) => Partial<NodeSettingsByType[Type]>
  /**
   * Stored values, by stored name, for settings that `write` omits or returns as `undefined`. A
   * `null` from `write` is a value and overrides the default, and so does an unchanged stored
   * setting.
   */
  defaults?: StoredSettings
  /** Settings that belong to the same selection. If one of them changes, all are written. */
  related?: readonly string[]
}

/**
 * The operations on one type of node after its rules are bound. `read` keeps the whole stored
 * record in `storedParts.settings`, where `write` later looks for unchanged values. `convert`
 * keeps just the settings that the rules don't cover.
 */
interface NodeConverter<Type extends KnownNodeType> {
  create: (placement: NodePlacement) => FlowNodeOfType<Type>
  read: (placement: NodePlacement, html: StoredSettings, storedParts: StoredNodeParts) => FlowNodeOfType<Type>
  /** Creates a node from the converted settings of an editor graph. Saving writes all of them. */
  convert: (placement: NodePlacement, html: StoredSettings) => FlowNodeOfType<Type>
  write: (node: FlowNodeOfType<Type>, messagingGroups: readonly TextSenderGroup[]) => StoredSettings
}

type NodePlacement = Pick<FlowNode, 'id' | 'position'>

/**
 * Builds the four operations from the rules of a type. The rules only translate names and values;
 * merging with stored settings and defaults happens here, so it works the same way for every type.
 */
function createNodeConverter<Type extends KnownNodeType>(
  type: Type,
  { read, write = () => ({}), getInitialSettings, defaults, related = [] }: SettingRules<Type>,
): NodeConverter<Type> {
  return {
    // The initial settings come last, so they override what `read` makes of an empty record. The
    // node has no `storedParts`, and `write` therefore takes everything from its data and the
    // defaults.
    create: placement => ({
      ...placement,
      type,
      data: { ...read({}, placement.id), ...getInitialSettings?.(placement.id) },
    }),
    // `settings` comes after the other stored parts, so `html` replaces any settings that they
    // already contain.
    read: (placement, html, storedParts) => ({
      ...placement,
      type,
      data: { ...read(html, placement.id), storedParts: { ...storedParts, settings: html } },
    }),
    convert: (placement, html) => {
      const data = read(html, placement.id)
      // `Object.keys` also returns names whose value is `undefined`, so a setting that `write`
      // would leave out still counts as the node's own. `related` adds alternative names that
      // `write` doesn't return.
      const own = [...Object.keys(write(data, { nodeId: placement.id, messagingGroups: [] })), ...related]
      const others = Object.entries(html).filter(([name]) => !own.includes(name))
      // If the node's own settings stayed here, `write` would find them unchanged and put back
      // their graph form. Without them, the values come from `data`, and the settings unknown to
      // the rules still pass through.
      return { ...placement, type, data: { ...data, storedParts: { settings: Object.fromEntries(others) } } }
    },
    write: ({ id, data }, messagingGroups) => {
      const current = write(data, { nodeId: id, messagingGroups })
      // A new node has no stored settings. It is then compared with an empty record, and nothing
      // stored can override its data.
      const stored = data.storedParts?.settings ?? {}
      // Reading and writing the stored settings normalizes them, so the comparison only finds changes by the user. It also
      // finds the id of a message group, which drafts contain instead of its number, because the groups are left out here.
      const previous = write(read(stored, id), { nodeId: id, messagingGroups: [] })
      // Both sides went through `write`, so they have the same form. A name that the rules don't
      // write is `undefined` on both sides, so it stays as stored.
      const isChanged = (name: string) => !deepEqual(previous[name], current[name])
      // Decides whether a stored setting is dropped in favor of the current one. A change to one
      // related name drops them all, even those that `write` never returns. Without that, an
      // outdated alternative name could remain beside the new selection.
      const isReplaced = (name: string) =>
        // `writeOptions` has already kept the unchanged values of options.
        (name === 'children' && name in current) ||
        CONNECTION_SETTINGS.test(name) ||
        (related.includes(name) ? related : [name]).some(isChanged)
      // Later entries win: defaults, then current values, then stored values that aren't replaced.
      // If a stored timeout was changed and `write` now returns `undefined`, the stored text is
      // dropped and the default remains. If it wasn't changed, the stored text wins over both.
      return {
        ...defaults,
        ...Object.fromEntries(Object.entries(current).filter(([, value]) => value !== undefined)),
        ...Object.fromEntries(Object.entries(stored).filter(([name]) => !isReplaced(name))),
      }
    },
  }
}

/** Settings in which older versions repeated the connections. */
const CONNECTION_SETTINGS = /^(option-\d+|unconnected_(source|target)_endpoints)$/

/**
 * Translates in both directions between the stored `message_type` and the greeting that the editor
 * keeps in `soundClipId`. The codes are strings on purpose of the lookups: `'0'` is truthy,
 * whereas a number 0 would fail the checks of `code` in `leave_voicemail`.
 */
const GREETINGS = [
  { code: '0', greeting: VoicemailGreetingType.DefinedByExtension },
  { code: '-2', greeting: VoicemailGreetingType.SystemGenerated },
  { code: '-3', greeting: VoicemailGreetingType.None },
]
/** The code for a greeting that the extension has recorded, or for a sound clip. */
const CUSTOM_GREETING_CODE = '-1'

/**
 * The uuid must not outlive its clip. A stored uuid without an id is read as `null`, so comparing
 * the uuid alone would find no change when a clip without a uuid is selected. As a related name,
 * it is dropped along with the old id.
 */
const SOUND_CLIP = ['sound_clip_id', 'sound_clip_uuid']

/** How an option stores its value. */
interface OptionValue<Value> {
  /**
   * The key of the value in the record of an option.
   */
  name: string
  read: (stored: unknown) => Value
  write: (option: Value) => string
}

const DIGIT_VALUE: OptionValue<{ digit: string }> = {
  name: 'press_id',
  read: digit => ({ digit: readStoredText(digit) ?? '' }),
  write: ({ digit }) => digit,
}
const RESPONSE_VALUE: OptionValue<{ value: string }> = {
  name: 'option_id',
  read: value => ({ value: readStoredText(value) ?? '' }),
  write: ({ value }) => value,
}
const WEIGHT_VALUE: OptionValue<{ weight: number }> = {
  name: 'weight_id',
  // An unreadable weight gets the default in the editor. `writeOptions` still keeps the stored
  // value until the weight differs from that default.
  read: weight => ({ weight: readInteger(weight) ?? DISTRIBUTION_WEIGHT_LIMITS.default }),
  write: ({ weight }) => String(weight),
}

/**
 * The mapped type requires a converter for each known type, so a new type doesn't compile until it
 * has rules here. Names in `related` that no rule reads, such as `toggle_code` or `mode`, are
 * there to be removed when the selection changes.
 */
const NODE_CONVERTERS: { [Type in KnownNodeType]: NodeConverter<Type> } = {
  start: createNodeConverter('start', { read: () => ({}) }),
  hang_up: createNodeConverter('hang_up', { read: () => ({}), defaults: { hang_up_id: null } }),
  transfer: createNodeConverter('transfer', {
    related: ['line_id', 'extension_id'],
    // `line_id` takes precedence over `extension_id`, but only `line_id` is written. With a stored
    // `extension_id` of 12, an unchanged node keeps it and gains `line_id` 12. If the user selects
    // 15, `extension_id` is dropped and `line_id` 15 remains.
    read: html => ({ extensionId: readStoredText(html.line_id) ?? readStoredText(html.extension_id) }),
    write: ({ extensionId }) => ({ line_id: extensionId }),
  }),
  transfer_and_continue: createNodeConverter('transfer_and_continue', {
    // `read` adds no default timeout, so a new node gets it here. The entry in `defaults` covers
    // nodes whose timeout is `undefined` when they are written.
    getInitialSettings: () => ({ timeout: NODE_TIMEOUT_LIMITS.transfer_and_continue.default }),
    defaults: { timeout: String(NODE_TIMEOUT_LIMITS.transfer_and_continue.default) },
    read: html => ({ extensionId: readStoredText(html.extension_id), timeout: readInteger(html.timeout) }),
    write: ({ extensionId, timeout }) => ({
      extension_id: extensionId,
      timeout: toStoredIntegerText(timeout),
    }),
  }),
  transfer_and_rollover: createNodeConverter('transfer_and_rollover', {
    getInitialSettings: () => ({ timeout: NODE_TIMEOUT_LIMITS.transfer_and_rollover.default }),
    defaults: { timeout: String(NODE_TIMEOUT_LIMITS.transfer_and_rollover.default) },
    related: ['transfer_rollover_id', 'extensions', 'extension_id'],
    read: html => {
      const first = readStoredText(html.transfer_rollover_id) ?? readStoredText(html.extension_id)
      // The first extension is stored on its own and may be repeated in the list. With 5 as the
      // first and a list of 5 and 8, this gives 5, 5, 8, and the set below reduces it to 5, 8 in
      // the same order.
      const extensions = [first, ...readList(html.extensions).map(readStoredText)].filter(id => id !== null)
      return { extensions: [...new Set(extensions)], timeout: readInteger(html.timeout) }
    },
    // The list is written only for two or more extensions. When the user reduces it to one,
    // `extensions` becomes `undefined`, which counts as a change, so the stored list is removed.
    write: ({ extensions, timeout }) => ({
      transfer_rollover_id: extensions[0] ?? null,
      extensions: extensions.length > 1 ? extensions : undefined,
      timeout: toStoredIntegerText(timeout),
    }),
  }),
  queue: createNodeConverter('queue', {
    read: html => ({
      queueId: readStoredText(html.queue_id),
      maxWaitTime: readStoredText(html.max_wait_time),
    }),
    // `undefined` leaves an empty wait time out of the document, whereas `queue_id` is written as
    // `null` if no queue is selected.
    write: ({ queueId, maxWaitTime }) => ({
      queue_id: queueId,
      max_wait_time: maxWaitTime ?? undefined,
    }),
  }),
  schedule: createNodeConverter('schedule', {
    related: ['schedule_id', 'schedule_uuid'],
    read: html => {
      // A stored zero and `null` both end up as `null` in the comparison, so the zero stays in the
      // document until the user selects a schedule.
      const scheduleId = readStoredText(html.schedule_id)
      // Older documents contain a zero if no schedule is selected.
      return scheduleId === '0'
        ? { scheduleId: null, scheduleUuid: null }
        : { scheduleId, scheduleUuid: readStoredText(html.schedule_uuid) }
    },
    // The uuid is written only together with an id.
    write: ({ scheduleId, scheduleUuid }) => ({
      schedule_id: scheduleId,
      schedule_uuid: (scheduleId && scheduleUuid) || undefined,
    }),
  }),
  sound_clip: createNodeConverter('sound_clip', {
    related: SOUND_CLIP,
    read: readSoundClip,
    write: writeSoundClip,
  }),
  auto_attendant: createNodeConverter('auto_attendant', {
    getInitialSettings: () => ({ timeout: NODE_TIMEOUT_LIMITS.auto_attendant.default }),
    defaults: { timeout: String(NODE_TIMEOUT_LIMITS.auto_attendant.default) },
    related: SOUND_CLIP,
    read: (html, nodeId) => ({
      ...readSoundClip(html),
      timeout: readInteger(html.timeout),
      repeatTimes: readInteger(html.repeat_times) ?? MENU_REPEAT_LIMITS.default,
      allowExtensionDialing: readStoredBoolean(html.allow_extension_dialing),
      options: readOptions(html, nodeId, DIGIT_VALUE),
    }),
    // `line_id` is `null` on both sides of the comparison, so a stored `line_id` is kept and
    // `null` is added only where there is none. `clip` holds the remaining two settings, which
    // `writeSoundClip` expects.
    write: ({ timeout, repeatTimes, allowExtensionDialing, options, ...clip }) => ({
      ...writeSoundClip(clip),
      timeout: toStoredIntegerText(timeout),
      line_id: null,
      repeat_times: toStoredIntegerText(repeatTimes),
      allow_extension_dialing: allowExtensionDialing,
      children: writeOptions(options, DIGIT_VALUE),
    }),
  }),
  webhook: createNodeConverter('webhook', {
    read: html => ({ url: readStoredText(html.notify_url) }),
    // Both sides of the comparison use the current node id, so a stored `webhook_id` never counts
    // as changed and is kept. The derived id is used where none is stored.
    write: ({ url }, { nodeId }) => ({ webhook_id: toStoredNodeId(nodeId), notify_url: url }),
  }),
  interactive_webhook: createNodeConverter('interactive_webhook', {
    read: (html, nodeId) => ({
      url: readStoredText(html.iwebhook_url),
      allowExtensionAsOption: readStoredBoolean(html.iwebhook_allow_extension_dialing),
      options: readOptions(html, nodeId, RESPONSE_VALUE),
    }),
    write: ({ url, allowExtensionAsOption, options }) => ({
      iwebhook_url: url,
      iwebhook_allow_extension_dialing: allowExtensionAsOption,
      children: writeOptions(options, RESPONSE_VALUE),
    }),
  }),
  call_distribution: createNodeConverter('call_distribution', {
    // A new node starts with two outputs that share the calls equally, 50 and 50. Each call of the
    // function generates a separate id, which the connections need as a handle.
    getInitialSettings: nodeId => ({
      timeout: NODE_TIMEOUT_LIMITS.call_distribution.default,
      options: [1, 2].map(() => ({ id: generateNodeOptionId(nodeId), weight: 50 })),
    }),
    defaults: { timeout: String(NODE_TIMEOUT_LIMITS.call_distribution.default) },
    read: (html, nodeId) => ({
      timeout: readInteger(html.timeout),
      options: readOptions(html, nodeId, WEIGHT_VALUE),
    }),
    write: ({ timeout, options }) => ({
      timeout: toStoredIntegerText(timeout),
      children: writeOptions(options, WEIGHT_VALUE),
    }),
  }),
  sms_notification: createNodeConverter('sms_notification', {
    related: ['sms_number', 'send_from'],
    read: html => {
      // The stored option counts from 1: 2 gives the type at index 1. A missing option counts as
      // 1, and a number outside the list, such as 0, gives `'Missed call'`.
      const messageType = SMS_MESSAGE_TYPES[(readInteger(html.option) ?? 1) - 1] ?? 'Missed call'
      // A missing message is filled with the preset of its type, and an empty preset becomes
      // `null`.
      return {
        messageType,
        message: readUntrimmedStoredText(html.message) ?? (SMS_MESSAGE_PRESETS[messageType] || null),
        phoneNumber: readStoredText(html.sms_recipient),
        autoReplyToCaller: readStoredBoolean(html.auto_reply),
        sendFrom: readStoredText(html.sms_number),
        minimized: readStoredBoolean(html.minimized),
      }
    },
    // `option` reverses the lookup in `read` by adding 1 to the index. The flags are stored as 0
    // or 1 here, while some other nodes store booleans.
    write: ({ messageType, message, phoneNumber, autoReplyToCaller, sendFrom, minimized }, context) => ({
      option: String(SMS_MESSAGE_TYPES.indexOf(messageType) + 1),
      message,
      auto_reply: Number(autoReplyToCaller),
      sms_recipient: phoneNumber,
      sms_number: findSendingNumber(sendFrom, context.messagingGroups),
      minimized: Number(minimized),
    }),
  }),
  external_transfer: createNodeConverter('external_transfer', {
    getInitialSettings: () => ({ timeout: NODE_TIMEOUT_LIMITS.external_transfer.default }),
    defaults: { confirm_call_pickup: null, timeout: String(NODE_TIMEOUT_LIMITS.external_transfer.default) },
    related: ['phone_number_id', 'caller_id'],
    // An absent `pass_through_caller_id` or `press_1` means that the setting is on, so both are
    // also on in a new node. `caller_id` is used only if there is no `phone_number_id`.
    read: html => ({
      phoneNumber: readStoredText(html.number),
      timeout: readInteger(html.timeout),
      sipServer: readStoredText(html.sip_server),
      passThroughCallerId:
        html.pass_through_caller_id == null || readStoredBoolean(html.pass_through_caller_id),
      phoneNumberId: readStoredText(html.phone_number_id) ?? readStoredText(html.caller_id),
      transferCompany: readStoredText(html.transfer_company),
      requireOneToConnect: html.press_1 == null || readStoredBoolean(html.press_1),
      minimized: readStoredBoolean(html.minimized),
    }),
    // An empty number is left out instead of being stored as `null`. `confirm_call_pickup` isn't
    // returned here, so a stored value is kept and the default `null` applies otherwise.
    write: data => ({
      number: data.phoneNumber || undefined,
      timeout: toStoredIntegerText(data.timeout),
      sip_server: data.sipServer,
      pass_through_caller_id: data.passThroughCallerId,
      phone_number_id: data.phoneNumberId,
      transfer_company: data.transferCompany,
      press_1: Number(data.requireOneToConnect),
      minimized: Number(data.minimized),
    }),
  }),
  leave_voicemail: createNodeConverter('leave_voicemail', {
    related: ['message_type', ...SOUND_CLIP],
    // A preset code in `message_type` takes precedence over a stored clip. Code -2 gives the
    // system greeting even if a clip id is present. With any other code or none, the clip is used,
    // and without a clip the greeting of the extension.
    read: html => {
      const own = readStoredText(html.sound_clip_id)
      const presetGreeting = GREETINGS.find(
        ({ code }) => code === readStoredText(html.message_type),
      )?.greeting
      return {
        extensionId: readStoredText(html.extension_id),
        soundClipId: presetGreeting ?? own ?? VoicemailGreetingType.DefinedByExtension,
        soundClipUuid: presetGreeting ? null : own && readStoredText(html.sound_clip_uuid),
      }
    },
    // A preset is stored as its code with the text `'null'` as the clip id, not the value `null`.
    // Anything else is stored as -1 with its own id, and with its uuid if there is one.
    write: ({ extensionId, soundClipId, soundClipUuid }) => {
      const code = GREETINGS.find(({ greeting }) => greeting === soundClipId)?.code
      return {
        extension_id: extensionId,
        message_type: code ?? CUSTOM_GREETING_CODE,
        sound_clip_id: code ? 'null' : soundClipId,
        sound_clip_uuid: (!code && soundClipUuid) || undefined,
      }
    },
  }),
  day_night: createNodeConverter('day_night', {
    related: ['choice_id', 'toggle_code', 'status'],
    // The editor shows the code with a star, which the document lacks: 21 becomes `*21`, and
    // `write` removes the star again. `toggle_code` and `status` describe the selected toggle, so
    // they are dropped when another one is chosen.
    read: html => {
      const code = readStoredText(html.choice_id)
      return { toggleCode: code && `*${code}` }
    },
    write: ({ toggleCode }) => ({ choice_id: toggleCode?.replace('*', '') ?? null }),
  }),
  dial_by_name: createNodeConverter('dial_by_name', {
    read: html => {
      // Any lookup other than `'username'` counts as `'extension_name'`. The original text is
      // still kept on saving unless the user changes the selection.
      const lookup = readStoredText(html.lookup_id)
      return {
        lookupId: lookup === null ? null : lookup === 'username' ? lookup : 'extension_name',
        sortOrder: SORT_ORDERS.find(order => order === html.sort_order) ?? null,
      }
    },
    write: ({ lookupId, sortOrder }) => ({ lookup_id: lookupId, sort_order: sortOrder }),
  }),
  fax_detect: createNodeConverter('fax_detect', {
    related: ['fax_extension_id', 'fax_destination'],
    // `fax_destination` is an alternative name that is read but not written. It is dropped when
    // the extension changes.
    read: html => ({
      faxExtensionId: readStoredText(html.fax_extension_id) ?? readStoredText(html.fax_destination),
    }),
    write: ({ faxExtensionId }) => ({ fax_extension_id: faxExtensionId }),
  }),
  wait: createNodeConverter('wait', {
    getInitialSettings: () => ({ duration: WAIT_DURATION_LIMITS.default }),
    defaults: { duration: String(WAIT_DURATION_LIMITS.default) },
    read: html => ({
      duration: readInteger(html.duration),
      ringDuringWait: readStoredBoolean(html.ring_during_wait),
    }),
    write: ({ duration, ringDuringWait }) => ({
      duration: toStoredIntegerText(duration),
      ring_during_wait: ringDuringWait,
    }),
  }),
  jump_to_switchboard: createNodeConverter('jump_to_switchboard', {
    read: html => ({ targetSwitchboardId: readStoredText(html.dial_plan_id) }),
    write: ({ targetSwitchboardId }) => ({ dial_plan_id: targetSwitchboardId }),
  }),
  conference_room: createNodeConverter('conference_room', {
    read: html => ({ conferenceRoomId: readStoredText(html.conference_room_id) }),
    write: ({ conferenceRoomId }) => ({ conference_room_id: conferenceRoomId }),
  }),
  change_caller_id: createNodeConverter('change_caller_id', {
    related: ['new_caller_id_option', 'mode'],
    // The caller id is read untrimmed, so spaces that the user entered survive. Any option other
    // than `'replace_caller'`, including a missing one, is read as `'six_char'`.
    read: html => ({
      newCallerId: readUntrimmedStoredText(html.new_caller_id),
      newCallerIdOption: html.new_caller_id_option === 'replace_caller' ? 'replace_caller' : 'six_char',
      minimized: readStoredBoolean(html.minimized),
    }),
    write: ({ newCallerId, newCallerIdOption, minimized }) => ({
      new_caller_id: newCallerId,
      new_caller_id_option: newCallerIdOption,
      minimized: Number(minimized),
    }),
  }),
  ai_agent_v1: createNodeConverter('ai_agent_v1', {
    read: html => ({ agentId: readStoredText(html.agent_id) }),
    write: ({ agentId }) => ({ agent_id: agentId }),
  }),
}

/**
 * Declared below the table that uses it, which works because the `read` rule looks it up only when
 * it is called, after the module has loaded. Using it directly in the table would throw.
 */
const SORT_ORDERS = ['first_name', 'last_name', 'first_last_name'] as const

export function createFlowNode(type: KnownNodeType, placement: NodePlacement): KnownFlowNode {
  return NODE_CONVERTERS[type].create(placement)
}

export function createNodeFromStoredSettings(
  type: KnownNodeType,
  placement: NodePlacement,
  { html, storedParts = {} }: { html: StoredSettings; storedParts?: StoredNodeParts },
): KnownFlowNode {
  // `html` must hold the settings as they were stored, because saving compares the node with them.
  return NODE_CONVERTERS[type].read(placement, html, storedParts)
}

/**
 * Creates a node from a document that contains the editor's own graph. The caller has renamed the settings to the names
 * that the service uses.
 */
export function createNodeFromGraphSettings(
  type: KnownNodeType,
  placement: NodePlacement,
  html: StoredSettings,
): KnownFlowNode {
  return NODE_CONVERTERS[type].convert(placement, html)
}

export function toStoredNodeSettings<Type extends KnownNodeType>(
  node: FlowNodeOfType<Type>,
  messagingGroups: readonly TextSenderGroup[],
): StoredSettings {
  // The annotation ties the converter to the type of the node. `write` doesn't use `this`, so it
  // can be taken out of its converter.
  const { write }: NodeConverter<Type> = NODE_CONVERTERS[node.type]
  return write(node, messagingGroups)
}

/** Returns the options of a node, such as the keys of a menu. The id of each is also the handle of its output. */
export function getNodeOptionOutputs(node: FlowNode): readonly NodeOption[] {
  // This is the node's own array, not a copy, so callers must not change it.
  return 'options' in node.data ? node.data.options : []
}

/** Returns the ids of the extensions to which the node sends calls. */
export function getNodeExtensionIds({ type, data }: FlowNode): string[] {
  // Queues, switchboards and conference rooms are included, since their ids count as extension ids
  // here. `flat` turns an id into a list of one, and the empty array that replaces a missing id
  // into an empty list.
  switch (type) {
    case 'transfer':
    case 'transfer_and_continue':
    case 'leave_voicemail':
      return [data.extensionId ?? []].flat()
    case 'transfer_and_rollover':
      return data.extensions
    case 'queue':
      return [data.queueId ?? []].flat()
    case 'fax_detect':
      return [data.faxExtensionId ?? []].flat()
    case 'jump_to_switchboard':
      return [data.targetSwitchboardId ?? []].flat()
    case 'conference_room':
      return [data.conferenceRoomId ?? []].flat()
    default:
      return []
  }
}

/**
 * This and `writeSoundClip` must remain function declarations. The table above refers to them
 * while the module loads, and a `const` would not be initialized yet.
 */
function readSoundClip(html: StoredSettings) {
  const soundClipId = readStoredText(html.sound_clip_id)
  return { soundClipId, soundClipUuid: soundClipId && readStoredText(html.sound_clip_uuid) }
}

function writeSoundClip({ soundClipId, soundClipUuid }: NodeSettingsByType['sound_clip']): StoredSettings {
  return {
    sound_clip_id: soundClipId,
    sound_clip_uuid: (soundClipId && soundClipUuid) || undefined,
  }
}

/**
 * If `sendFrom` is the id of a group, its primary number is used, or else its first. Without a
 * matching group or a number, `sendFrom` is returned unchanged, which also covers a value that is
 * already a number.
 */
function findSendingNumber(sendFrom: string | null, groups: readonly TextSenderGroup[]): string | null {
  const numbers = groups.find(({ id }) => String(id) === sendFrom)?.phone_numbers ?? []
  return (numbers.find(({ is_primary_sms }) => is_primary_sms) ?? numbers[0])?.number ?? sendFrom
}

function readList(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}

/** Skips the empty record with which the list begins. Some documents lack it. */
function readOptions<Value extends object>(
  { children }: StoredSettings,
  nodeId: string,
  { name, read }: OptionValue<Value>,
): (NodeOption & Value)[] {
  // Missing children give an empty list, and `flat` leaves the records of an array as they are.
  const records = [children ?? []].flat().filter(isNonEmptyValue)
  // `flat` would accept a single object as a list of one record, so that case is checked
  // separately. Throwing prevents options in an unknown form from being lost on the next save.
  if (!records.every(isPlainObject) || isPlainObject(children))
    throw new Error('The options of a node are no list.')
  // A record with either an id or a value is an option. One without an id gets a new one, and
  // `stored` keeps the original record for `writeOptions`.
  return records
    .filter(({ id, [name]: value }) => readStoredText(id) !== null || readStoredText(value) !== null)
    .map(stored => ({
      id: removeNodeTypeFromOptionId(readStoredText(stored.id)) ?? generateNodeOptionId(nodeId),
      ...read(stored[name]),
      stored,
    }))
}

function writeOptions<Value extends object>(
  options: readonly (NodeOption & Value)[],
  { name, read, write }: OptionValue<Value>,
): StoredSettings[] {
  const writeOption = (option: NodeOption & Value): StoredSettings => {
    const previous = option.stored?.[name]
    // A missing value must be ruled out first. It would read as the default weight, and an option
    // with that weight would look unchanged and be written without a weight.
    const isUnchanged = readStoredText(previous) !== null && write(read(previous)) === write(option)
    // Other fields of the stored record are kept, but the id is the one in the editor. If the
    // stored weight reads as 50 and is still 50, its stored form stays; a change to 60 writes the
    // text 60.
    return { ...option.stored, id: option.id, [name]: isUnchanged ? previous : write(option) }
  }
  // The list begins with an empty record, which `readOptions` skips.
  return [{}, ...options.map(writeOption)]
}

/** Removes the type of the node, which some older option ids contain before the id of the node. */
export function removeNodeTypeFromOptionId(id: string | null): string | null {
  // Turns `auto_attendant-17_option-3` into `17_option-3`. An id that already starts with the
  // number has no hyphen before it, so it doesn't match and stays the same.
  return id?.replace(/^.*-(?=\d+_option-)/, '') ?? null
}

export function isPlainObject(value: unknown): value is StoredSettings {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
