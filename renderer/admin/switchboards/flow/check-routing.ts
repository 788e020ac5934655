// Validates a document before it is sent, because the telephone service runs it without checks.
import { extractNodeIdFromUuid, isValidEndpointUuid } from './endpoint-ids'
import type { StoredSettings } from './flow'
import { isPlainObject } from './node-settings'
import { getFixedNodeHandles, OPTION_KINDS } from './node-types'
import { readStoredText } from './stored-values'

/**
 * A critical issue makes the document invalid, while a warning is only reported.
 */
export interface RoutingIssue {
  type: 'critical' | 'warning'
  message: string
  /** The translation key of the message, if it has been translated. */
  messageKey?: IssueMessageKey
  nodeId?: string
  nodeKind?: string
  /**
   * The place within the node, such as `html.timeout` or `html.children[2].id`. Checks that look
   * at a whole list use empty brackets instead of an index.
   */
  field?: string
}

type IssueMessageKey =
  | 'missingNodesObject'
  | 'missingStartNode'
  | 'missingEndpointsObject'
  | 'missingSourcesArray'
  | 'missingTargetsArray'
  | 'startNodeHtmlWarning'
  | 'invalidHtmlObject'
  | 'dynamicOptionChildObject'
  | 'dynamicOptionChildIdMissing'
  | 'autoAttendantOptionPressIdMissing'
  | 'callDistributionOptionWeightIdMissing'
  | 'interactiveWebhookOptionIdMissing'

/**
 * `valid` depends on `errors` alone, so a document with nothing but warnings is valid.
 */
interface ValidationResult {
  valid: boolean
  errors: RoutingIssue[]
  warnings: RoutingIssue[]
}

/** The settings that each kind of node must contain. Their values may be `null`. */
const REQUIRED_SETTINGS: Record<string, readonly string[]> = {
  simple_dial: ['extension_id', 'timeout'],
  direct_line: ['line_id'],
  queue: ['queue_id'],
  schedule: ['schedule_id'],
  day_night: ['choice_id'],
  transfer_rollover: ['transfer_rollover_id', 'timeout'],
  auto_attendant: [
    'sound_clip_id',
    'timeout',
    'line_id',
    'repeat_times',
    'allow_extension_dialing',
    'children',
  ],
  sound_clip: ['sound_clip_id'],
  wait: ['duration', 'ring_during_wait'],
  hang_up: ['hang_up_id'],
  leave_voicemail: ['extension_id', 'message_type', 'sound_clip_id'],
  dial_name: ['lookup_id', 'sort_order'],
  jump_to_dial_plan: ['dial_plan_id'],
  conference_room: ['conference_room_id'],
  external_number: [
    'timeout',
    'confirm_call_pickup',
    'pass_through_caller_id',
    'press_1',
    'sip_server',
    'minimized',
    'transfer_company',
    'phone_number_id',
  ],
  fax_detect: ['fax_extension_id'],
  webhook: ['webhook_id', 'notify_url'],
  interactive_webhook: ['iwebhook_url', 'iwebhook_allow_extension_dialing', 'children'],
  call_distribution: ['timeout', 'children'],
  sms: ['option', 'message', 'auto_reply', 'sms_recipient', 'sms_number', 'minimized'],
  change_caller_id: ['new_caller_id', 'new_caller_id_option', 'minimized'],
  ai_agent_v1: ['agent_id'],
}

/** The name of an option's value and the error if it is missing, by the kind of node. */
const OPTION_VALUES: Record<string, { key: string; message: string; messageKey: IssueMessageKey }> = {
  auto_attendant: {
    key: 'press_id',
    message: 'Auto attendant option child is missing required press_id.',
    messageKey: 'autoAttendantOptionPressIdMissing',
  },
  call_distribution: {
    key: 'weight_id',
    message: 'Call distribution option child is missing required weight_id.',
    messageKey: 'callDistributionOptionWeightIdMissing',
  },
  interactive_webhook: {
    key: 'option_id',
    message: 'Interactive webhook option child is missing required option_id.',
    messageKey: 'interactiveWebhookOptionIdMissing',
  },
}

/** Accepts any value, so that it also finds mistakes in how the editor writes documents. */
export function validateRoutingSpec(routing: unknown): ValidationResult {
  // If the document or its `nodes` isn't an object, this is `undefined`. The structure check then
  // reports one error, and the other checks get an empty list.
  const groups = isPlainObject(routing) && isPlainObject(routing.nodes) ? routing.nodes : undefined
  // Puts the nodes of all groups into one list: `{ start_node: S, queue: [A, B] }` becomes `[S, A,
  // B]`. Another group that isn't an array is left out here, and `checkRoutingStructure` reports
  // it. Entries that aren't objects are dropped, so that the later checks can read properties.
  const nodes = Object.entries(groups ?? {})
    .flatMap(([kind, group]) => (kind === 'start_node' || Array.isArray(group) ? [group].flat() : []))
    .filter(isPlainObject)
  const issues = [
    ...checkRoutingStructure(groups),
    ...checkIds(nodes),
    ...nodes.flatMap(node => {
      // The checks of a single node don't say which node they looked at, so the location is added
      // here. An id or kind without a text is left out instead of being added as `undefined`.
      const location = { nodeId: readStoredText(node.id), nodeKind: readStoredText(node.kind) }
      const { nodeId, nodeKind } = location
      return checkStoredNode(node).map(issue => ({
        ...(nodeId && { nodeId }),
        ...(nodeKind && { nodeKind }),
        ...issue,
      }))
    }),
    ...checkTargetReferences(nodes),
  ]
  const errors = issues.filter(({ type }) => type === 'critical')
  return { valid: errors.length === 0, errors, warnings: issues.filter(({ type }) => type === 'warning') }
}

/**
 * For critical issues only; the few warnings are written out where they arise.
 */
function createError(message: string, rest: Partial<RoutingIssue> = {}): RoutingIssue {
  return { type: 'critical', message, ...rest }
}

function checkRoutingStructure(groups: StoredSettings | undefined): RoutingIssue[] {
  if (!groups) {
    return [createError('Missing "nodes" object in legacy format data', { messageKey: 'missingNodesObject' })]
  }
  // The start node is taken out because the rules are opposite: it must be a single object, and
  // each other group must be an array.
  const { start_node: start, ...others } = groups
  // An empty object counts as missing, just like `null` or no entry.
  const isMissing = !start || (isPlainObject(start) && Object.keys(start).length === 0)
  return [
    ...(isMissing
      ? [
          createError('Missing start_node. All switchboards must have a start_node.', {
            messageKey: 'missingStartNode',
          }),
        ]
      : []),
    ...(Array.isArray(start)
      ? [
          createError('start_node must be an object, not an array. Structure violation.', {
            nodeId: 'start_node',
          }),
        ]
      : []),
    ...Object.entries(others)
      .filter(([, group]) => !Array.isArray(group))
      .map(([nodeKind]) =>
        createError(`Node type "${nodeKind}" must be an array, not an object. Structure violation.`, {
          nodeKind,
        }),
      ),
  ]
}

/**
 * Compares ids across all groups, so a queue and a webhook with the same id are also reported.
 * Nodes without a readable id are skipped here; a node with no id gets its own error in
 * `checkStoredNode`.
 */
function checkIds(nodes: StoredSettings[]): RoutingIssue[] {
  return countRepeated(nodes.flatMap(({ id }) => readStoredText(id) ?? [])).map(([nodeId, count]) =>
    createError(
      `Duplicate node ID found: "${nodeId}" appears ${count} times. Each node ID must be unique within the canvas.`,
      { nodeId },
    ),
  )
}

/**
 * Gives each repeated text once with its count, in the order of first appearance: `['a', 'b',
 * 'a']` becomes `[['a', 2]]`.
 */
function countRepeated(texts: readonly string[]): [string, number][] {
  const counts = new Map<string, number>()
  for (const text of texts) counts.set(text, (counts.get(text) ?? 0) + 1)
  return [...counts].filter(([, count]) => count > 1)
}

function checkStoredNode(node: StoredSettings): RoutingIssue[] {
  const { id, kind, endpoints } = node
  // These test for a value and not for the key, so an empty string is reported like an absent one.
  const issues = [
    ...(id ? [] : [createError('Node missing required "id" field')]),
    ...(kind ? [] : [createError('Node missing required "kind" field')]),
  ]
  // The checks below need the endpoints, so the node's examination ends here. Errors in its
  // settings appear only once it has endpoints.
  if (!isPlainObject(endpoints)) {
    return [
      ...issues,
      createError('Node missing "endpoints" object', { messageKey: 'missingEndpointsObject' }),
    ]
  }
  const { sources, targets } = endpoints
  // A side that isn't an array is reported, but the remaining checks still run on what
  // `listEndpoints` can read from it, so one pass shows as many mistakes as possible.
  return [
    ...issues,
    ...(Array.isArray(sources)
      ? []
      : [
          createError('Node missing or invalid "endpoints.sources" array', {
            messageKey: 'missingSourcesArray',
          }),
        ]),
    ...(Array.isArray(targets)
      ? []
      : [
          createError('Node missing or invalid "endpoints.targets" array', {
            messageKey: 'missingTargetsArray',
          }),
        ]),
    ...checkSettings(node),
    ...checkFixedHandles(String(kind), listEndpoints(sources)),
    ...checkDynamicOptions(node, listEndpoints(sources)),
    ...checkUuids(listEndpoints(sources), 'source', 'target_uuid'),
    ...checkUuids(listEndpoints(targets), 'target', 'source_uuid'),
  ]
}

/**
 * Turns a side into a list of objects whatever it holds: nothing gives `[]`, a single object gives
 * a list of one, and entries of an array that aren't objects are dropped.
 */
function listEndpoints(side: unknown): StoredSettings[] {
  return [side ?? []].flat().filter(isPlainObject)
}

function checkSettings(node: StoredSettings): RoutingIssue[] {
  const { kind, html } = node
  // The start node has no settings, so their presence is a warning, and the rules for the other
  // kinds don't apply.
  if (kind === 'start_node') {
    return 'html' in node
      ? [
          {
            type: 'warning',
            message: 'start_node should not have "html" property',
            messageKey: 'startNodeHtmlWarning',
          },
        ]
      : []
  }
  if (!('html' in node)) {
    return [
      createError(
        'Node missing required "html" property. All nodes except start_node must have html object.',
      ),
    ]
  }
  if (!isPlainObject(html)) {
    return [createError('Node "html" property must be an object', { messageKey: 'invalidHtmlObject' })]
  }
  // Tests only whether the key exists. For `simple_dial`, `{ extension_id: null, timeout: null }`
  // passes, while `{ extension_id: 5 }` gives an error for `html.timeout`. A kind that isn't in
  // the table needs no particular settings.
  const missing = (REQUIRED_SETTINGS[String(kind)] ?? [])
    .filter(key => !(key in html))
    .map(key =>
      createError(`Missing required HTML field: ${key}. Field must exist (can be null).`, {
        field: `html.${key}`,
      }),
    )
  return [...missing, ...checkFirstChild(html.children)]
}

/**
 * The first child is a placeholder and the options begin at index 1. `[{}, { id: 'a' }]` passes,
 * `[{ id: 'a' }]` gives a warning, and `['a']` gives an error. An absent or empty list is left
 * alone here.
 */
function checkFirstChild(children: unknown): RoutingIssue[] {
  if (!Array.isArray(children) || children.length === 0) return []
  const [first] = children
  if (!isPlainObject(first)) {
    return [
      createError('children array must start with empty object [{}]. First element must be an object.', {
        field: 'html.children',
      }),
    ]
  }
  return Object.keys(first).length === 0
    ? []
    : [
        {
          type: 'warning',
          message: 'children array should start with empty object [{}]. First element should be empty.',
        },
      ]
}

/**
 * Each fixed output of the kind must occur exactly once with its label at its anchor. For each
 * handle at most one error results, in the order missing, wrong anchor, duplicate.
 */
function checkFixedHandles(kind: string, sources: StoredSettings[]): RoutingIssue[] {
  return getFixedNodeHandles(kind).flatMap(({ label, anchor }) => {
    const labeled = sources.filter(({ my_label }) => my_label === label)
    const anchored = labeled.filter(source => source.anchor === anchor)
    if (labeled.length === 0) return [createError(`Missing required fixed handle: "${label}".`)]
    // The label exists, but nowhere at the right anchor. The message quotes the anchor of the
    // first output with this label.
    if (anchored.length === 0) {
      return [
        createError(`Incorrect anchor for "${label}": expected "${anchor}", got "${labeled[0]?.anchor}".`, {
          field: `endpoints.sources[].anchor (${label})`,
        }),
      ]
    }
    // Only outputs at the right anchor are counted, so another output with the same label
    // elsewhere isn't a duplicate.
    return anchored.length === 1
      ? []
      : [
          createError(
            `Duplicate required fixed handle detected: "${label}" at anchor "${anchor}" appears ${anchored.length} times.`,
            { field: `endpoints.sources[] (${label}, ${anchor})` },
          ),
        ]
  })
}

/**
 * Checks the options of a node on their own first, and then against the node's outputs. Without a
 * list of children there is nothing to compare, so the outputs aren't checked either.
 */
function checkDynamicOptions({ kind, html }: StoredSettings, sources: StoredSettings[]): RoutingIssue[] {
  if (!OPTION_KINDS.includes(String(kind)) || !isPlainObject(html) || !Array.isArray(html.children)) return []
  const issues: RoutingIssue[] = []
  // Collects the usable ids, including repeated ones, for the checks after the loop.
  const ids: string[] = []
  html.children.forEach((child: unknown, index) => {
    // Skips the placeholder, which `checkFirstChild` examines. The indexes in `field` still count
    // it, so the first option is `html.children[1]`.
    if (index === 0) return
    const field = `html.children[${index}]`
    if (!isPlainObject(child)) {
      issues.push(
        createError('Dynamic option child must be an object with an "id" field.', {
          field,
          messageKey: 'dynamicOptionChildObject',
        }),
      )
      return
    }
    // Only a string counts as an id: the number 7 is reported as missing, and `' a '` is compared
    // as `'a'`.
    const id = typeof child.id === 'string' ? child.id.trim() : ''
    if (!id) {
      issues.push(
        createError('Dynamic option child is missing required id.', {
          field: `${field}.id`,
          messageKey: 'dynamicOptionChildIdMissing',
        }),
      )
      return
    }
    // Added before the option's value is checked, so that an option without a value doesn't also
    // make its output look unknown.
    ids.push(id)
    const value = OPTION_VALUES[String(kind)]
    // Converting to a string lets the number 0 pass, whereas `null`, an absent value and blanks
    // are errors. A kind without an entry in `OPTION_VALUES` has no value to check.
    if (value && !String(child[value.key] ?? '').trim()) {
      const { key, message, messageKey } = value
      issues.push(createError(message, { field: `${field}.${key}`, messageKey }))
    }
  })
  const repeated = countRepeated(ids).map(([id]) =>
    createError(`Duplicate dynamic option child id detected: "${id}".`, { field: 'html.children[].id' }),
  )
  // The set merges repeated ids, so an id that is used twice is still compared with the outputs
  // once.
  return [...issues, ...repeated, ...checkOptionOutputs(new Set(ids), sources)]
}

/**
 * Compares in both directions: each option needs one output, and each output with an `option_id`
 * needs an option. With the options `a` and `b` and outputs for `a`, `a` and `c`, the errors are a
 * duplicate `a`, an unknown `c` and a missing `b`.
 */
function checkOptionOutputs(ids: ReadonlySet<string>, sources: StoredSettings[]): RoutingIssue[] {
  const field = 'endpoints.sources[].option_id'
  const seen = new Set<string>()
  const issues: RoutingIssue[] = []
  for (const source of sources) {
    const id = readStoredText(source.option_id)
    // Outputs without an `option_id`, such as fixed ones, don't belong to an option.
    if (!id) continue
    // Tested before the lookup, so the second output with an unknown id is reported as a duplicate
    // instead of as unknown again.
    if (seen.has(id)) {
      issues.push(createError(`Duplicate dynamic source endpoint option_id detected: "${id}".`, { field }))
    } else if (!ids.has(id)) {
      issues.push(
        createError(
          `Dynamic source endpoint references unknown option_id "${id}" that is not present in html.children.`,
          { field },
        ),
      )
    }
    seen.add(id)
  }
  // Must wait until the loop has seen the last output.
  const missing = [...ids].filter(id => !seen.has(id))
  return [
    ...issues,
    ...missing.map(id =>
      createError(`Missing dynamic source endpoint for option child id "${id}".`, { field }),
    ),
  ]
}

/**
 * An endpoint's own UUID must be valid, whereas the one at the other end may be absent: an output
 * with `target_uuid: null` is simply not connected. Empty objects are skipped as placeholders.
 */
function checkUuids(
  endpoints: StoredSettings[],
  side: 'source' | 'target',
  other: 'target_uuid' | 'source_uuid',
): RoutingIssue[] {
  const field = `endpoints.${side}[].uuid`
  return endpoints
    .filter(endpoint => Object.keys(endpoint).length > 0)
    .flatMap(endpoint => [
      ...(isValidEndpointUuid(endpoint.uuid)
        ? []
        : [createError(`Invalid ${side} endpoint UUID format: ${endpoint.uuid}`, { field })]),
      ...(!endpoint[other] || isValidEndpointUuid(endpoint[other])
        ? []
        : [createError(`Invalid ${other} format: ${endpoint[other]}`, { field })]),
    ])
}

/**
 * Follows each connected output to the node that its `target_uuid` names, and then to an input of
 * that node. The search stops at the first step that fails, so a connection gives at most one
 * issue here.
 */
function checkTargetReferences(nodes: StoredSettings[]): RoutingIssue[] {
  const field = 'endpoints.sources[].target_uuid'
  // A later entry replaces an earlier one with the same key, so reversing the list makes the first
  // of several nodes with the same id win. `toReversed` copies, which leaves the order of `nodes`
  // as it was.
  const byId = new Map(nodes.toReversed().map(node => [readStoredText(node.id), node]))
  return nodes.flatMap(node => {
    const { sources } = isPlainObject(node.endpoints) ? node.endpoints : {}
    // Added here because these issues don't pass through the step in `validateRoutingSpec` that
    // adds the location to those of a single node.
    const location = {
      field,
      nodeId: readStoredText(node.id) ?? '',
      nodeKind: readStoredText(node.kind) ?? '',
    }
    return listEndpoints(sources).flatMap(({ target_uuid: uuid }): RoutingIssue[] => {
      // An output that leads nowhere is allowed.
      if (!uuid) return []
      const id = extractNodeIdFromUuid(String(uuid))
      if (!id) {
        return [
          createError(
            `Could not extract node ID from target_uuid: ${uuid}. UUID format may be invalid.`,
            location,
          ),
        ]
      }
      const target = byId.get(id)
      if (!target) {
        return [
          createError(
            `target_uuid references non-existent node ID: ${id}. Extracted from UUID: ${uuid}`,
            location,
          ),
        ]
      }
      const { targets } = isPlainObject(target.endpoints) ? target.endpoints : {}
      // Only an absent list is an error. An empty one goes on to the comparison below and ends in
      // the warning.
      if (!targets) {
        return [
          createError(
            `Target node ${id} has no targets array. Cannot validate target_uuid reference.`,
            location,
          ),
        ]
      }
      // The node exists but has no input with exactly this UUID. As a warning, this doesn't make
      // the document invalid.
      return listEndpoints(targets).some(endpoint => endpoint.uuid === uuid)
        ? []
        : [
            {
              ...location,
              type: 'warning',
              message: `target_uuid ${uuid} does not reference an existing target endpoint in node ${id}. This is a known legacy bug - the converter will handle it gracefully.`,
            },
          ]
    })
  })
}
