/*
 * Checks how a drawing survives storage: nodes and edges are converted to a routing document,
 * validated, read back and converted again. Some cases edit the converted document by hand before
 * reading it, to imitate data from elsewhere. Endpoint numbers are random for each conversion, so
 * the tests strip them or compare only parts. The remaining cases call the rules for connections,
 * settings and phone numbers directly on small flows.
 */
import { expect, it } from 'vitest'
import { setApiEnvironment } from '@/core/platform/environment'
import { validateRoutingSpec } from './check-routing'
import { validateConnection } from './connection-rules'
import { createFlowEdge, type FlowData, type FlowNode } from './flow'
import { getFlowFingerprint } from './flow-fingerprint'
import {
  findInvalidNodeSettings,
  findUnconfiguredScheduleNodes,
  getPhoneDigitLimits,
  isPhoneLengthValid,
  toTransferNumber,
} from './invalid-settings'
import { createFlowNode, getNodeOptionOutputs } from './node-settings'
import { KNOWN_NODE_TYPES, type KnownNodeType, NODE_TYPE_TO_KIND_MAP } from './node-types'
import { parseSwitchboardData } from './read-switchboard'
import { convertFlowToRouting, getRoutingNodesOfKind, type SwitchboardRouting } from './write-routing'

const getPosition = (index: number) => ({ x: index * 300, y: 40 })
/**
 * `idOf` is declared below, which works because this function runs only after the constants of the
 * module are set.
 */
const node = (type: KnownNodeType, number = 0) =>
  createFlowNode(type, { id: idOf(type, number), position: getPosition(number) })
/**
 * The number after the hyphen becomes the stored id, so it must differ between types too. With a
 * factor of ten, the type at index 3 gets 1700000000030 to 1700000000039. A `number` of 10 or more
 * would run into the ids of the next type.
 */
const idOf = (type: KnownNodeType, number = 0) =>
  type === 'start' ? type : `${type}-${1_700_000_000_000 + KNOWN_NODE_TYPES.indexOf(type) * 10 + number}`

/** Creates a node of every type, and connects each output to the next node where this is allowed. */
function createFlowWithAllTypes(): FlowData {
  // These ids add the plain index, without the factor ten of `idOf`. Tests that use this flow must
  // therefore find its nodes by type.
  const nodes: FlowNode[] = KNOWN_NODE_TYPES.map((type, index) =>
    createFlowNode(type, {
      id: type === 'start' ? type : `${type}-${1_700_000_000_000 + index}`,
      position: { x: index * 10.5, y: index },
    }),
  )
  const [start, first, second] = nodes
  const queue = nodes.find(({ type }) => type === 'queue')
  const distribution = nodes.find(({ type }) => type === 'call_distribution')
  // Narrows the types for the edges below, and makes a renamed type fail here instead of in a
  // puzzling assertion later.
  if (!start || !first || !second || !queue || !distribution) throw new Error('A kind is missing.')
  const edges = [
    createFlowEdge({ source: start.id, target: second.id, sourceHandle: null }),
    createFlowEdge({ source: queue.id, target: first.id, sourceHandle: 'onEscape' }),
    createFlowEdge({ source: queue.id, target: first.id, sourceHandle: 'onTimeout' }),
    createFlowEdge({
      source: distribution.id,
      target: queue.id,
      sourceHandle: getNodeOptionOutputs(distribution)[1]?.id ?? null,
    }),
  ]
  // There are four connections: from the start to the third node, from two named outputs of the
  // queue to the second node, and from the second option of the distribution to the queue. Other
  // outputs stay open, so the round trip also covers nodes without connections.
  return { nodes, edges }
}

/** Removes the random numbers that each save generates. */
const withoutNumbers = (routing: SwitchboardRouting) =>
  JSON.parse(
    JSON.stringify(routing, (key, value) =>
      key.endsWith('uuid') && typeof value === 'string' ? value.replace(/_\d{13}$/, '') : value,
    ),
  )

/**
 * Also asserts the format. The parser returns an empty flow for text that it can't read, and
 * without this check a test could continue with nothing.
 */
const read = (stored: unknown) => {
  const { flow, isOldFormat } = parseSwitchboardData(stored)
  expect(isOldFormat).toBe(false)
  return flow
}

it('writes a valid document with every type of node, and reads it back unchanged', () => {
  const routing = convertFlowToRouting(createFlowWithAllTypes(), [])
  expect(validateRoutingSpec(routing)).toEqual({ valid: true, errors: [], warnings: [] })
  // Nodes are grouped by kind, so one node of each type gives one key per type. This number has to
  // grow with each new type.
  expect(Object.keys(routing.nodes)).toHaveLength(23)

  const again = convertFlowToRouting(read(JSON.stringify([routing])), [])
  // Only an underscore with 13 digits at the end of a uuid is ignored, so `wait-17_1234567890123`
  // counts as `wait-17`. Node ids and option ids still have to match exactly.
  expect(withoutNumbers(again)).toEqual(withoutNumbers(routing))
  // The complete documents must differ because a save generates new numbers. If they were equal,
  // the comparison above would prove nothing about `withoutNumbers`.
  expect(again).not.toEqual(routing)
})

it('keeps unknown settings, and throws when a node of an unknown kind is saved', () => {
  const routing = convertFlowToRouting({ nodes: [node('start'), node('queue')], edges: [] }, [])
  const [queue] = getRoutingNodesOfKind(routing, 'queue')
  // The node is changed within `routing`, so the document that is read next contains the setting
  // that the editor doesn't know.
  Object.assign(queue?.html ?? {}, { announce_place: 1, max_wait_time: '90' })
  Object.assign(queue ?? {}, { height: '200px' })
  const flow = read([routing])
  expect(getRoutingNodesOfKind(convertFlowToRouting(flow, []), 'queue')[0]).toMatchObject({
    html: { announce_place: 1, max_wait_time: '90', queue_id: null },
    height: '200px',
  })

  const greeting = { message_type: '-1', sound_clip_id: '57', sound_clip_uuid: 'a-b' }
  // A flow without a start can be converted. The missing start is an error of
  // `validateRoutingSpec`, not of the conversion.
  const voicemail = convertFlowToRouting({ nodes: [node('leave_voicemail')], edges: [] }, [])
  Object.assign(getRoutingNodesOfKind(voicemail, 'leave_voicemail')[0]?.html ?? {}, greeting)
  const reread = convertFlowToRouting(read([voicemail]), [])
  expect(getRoutingNodesOfKind(reread, 'leave_voicemail')[0]?.html).toMatchObject(greeting)

  Object.assign(routing.nodes, { teleport: [{ ...queue, kind: 'teleport', id: '5', html: { to: 'Mars' } }] })
  const newer = read([routing])
  expect(newer.nodes.find(({ type }) => type === 'unknown')?.data).toMatchObject({ kind: 'teleport' })
  // Reading accepts the unknown kind so that the node can be shown, but writing has to stop and
  // name the kind.
  expect(() => convertFlowToRouting(newer, [])).toThrow('"teleport"')
})

it('writes an output that is connected later, and drops connections to missing nodes', () => {
  const flow = { nodes: [node('start'), node('queue'), node('wait'), node('hang_up')], edges: [] }
  const routing = convertFlowToRouting(flow, [])
  const stored = read([routing])
  const connected = {
    ...stored,
    edges: [
      createFlowEdge({
        source: idOf('queue'),
        target: idOf('hang_up'),
        sourceHandle: 'onTimeout',
      }),
    ],
  }
  const next = convertFlowToRouting(connected, [])
  expect(validateRoutingSpec(next).errors).toEqual([])
  // Only `onTimeout` is connected, but the queue must keep two sources, so an open output is
  // written as well.
  expect(getRoutingNodesOfKind(next, 'queue')[0]?.endpoints.sources).toHaveLength(2)
  // Older versions stored ids of inputs that don't exist.
  const [input] = getRoutingNodesOfKind(next, 'hang_up')[0]?.endpoints.targets ?? []
  // The queue still holds the former uuid as its target, which now matches no input. The
  // connection can be recovered only through the node id within that uuid.
  if (input) input.uuid = `${idOf('hang_up')}_2222222222222`
  expect(read([next]).edges).toHaveLength(1)
  // Now the target node itself is gone while the queue still refers to it. Such a connection has
  // to disappear, or the document written next would be invalid.
  next.nodes.hang_up = []
  const orphan = convertFlowToRouting(read([next]), [])
  expect(validateRoutingSpec(orphan).errors).toEqual([])
})

it('keeps the connections of later options when an earlier one is removed', () => {
  const flow = createFlowWithAllTypes()
  const distribution = flow.nodes.find(({ type }) => type === 'call_distribution')
  if (distribution?.type !== 'call_distribution') throw new Error('There is no distribution.')
  // The connection names the second option by its id. If it used the position, it would point past
  // the end once a single option is left.
  const data = { ...distribution.data, options: distribution.data.options.slice(1) }
  const nodes = flow.nodes.map(other => (other === distribution ? { ...distribution, data } : other))
  const routing = convertFlowToRouting({ ...flow, nodes }, [])
  expect(validateRoutingSpec(routing).errors).toEqual([])
  const [queue] = getRoutingNodesOfKind(routing, 'queue')
  expect(getRoutingNodesOfKind(routing, 'call_distribution')[0]?.endpoints.sources).toEqual([
    expect.objectContaining({ target_uuid: queue?.endpoints.targets[0]?.uuid }),
  ])
})

// The last form ignores its argument and spells out a document as Python prints it, with `None`
// and `False`. The caller id contains an apostrophe and the words None and True, so replacing
// quotes and keywords everywhere, even inside strings, would damage it.
it.each([
  ['an array', (routing: object) => [routing]],
  ['a single object', (routing: object) => routing],
  ['a string', (routing: object) => JSON.stringify([routing])],
  [
    'a string with single quotes',
    () =>
      `[{'nodes': {'start_node': {'id': 'start_node', 'kind': 'start_node', 'endpoints': {'sources': [], 'targets': [{}]}}, 'change_caller_id': [{'id': '7', 'kind': 'change_caller_id', 'top': '1px', 'left': '2px', 'endpoints': {'sources': [], 'targets': []}, 'html': {'new_caller_id': "None of us' True", 'minimized': None, 'kept': False}}]}}]`,
  ],
])('reads a document that is stored as %s', (_form, store) => {
  const caller = node('change_caller_id')
  if (caller.type === 'change_caller_id') caller.data.newCallerId = "None of us' True"
  const routing = convertFlowToRouting({ nodes: [node('start'), caller], edges: [] }, [])
  const flow = read(store(routing))
  expect(flow.nodes.map(({ type }) => type)).toEqual(['start', 'change_caller_id'])
  expect(flow.nodes[1]?.data).toMatchObject({ newCallerId: "None of us' True" })
})

it('reads a document in the format of the editor', () => {
  const editorDocument = {
    nodes: [
      { id: 'start', type: 'start', position: { x: 0, y: 0 }, data: {} },
      {
        id: 'auto_attendant-1',
        type: 'auto_attendant',
        position: { x: 1, y: 0 },
        data: { timeout: 9, options: [{ digit: '1' }, { digit: '2' }], onTimeout: 'hang_up-2' },
      },
      { id: 'hang_up-2', type: 'hang_up', position: { x: 2, y: 0 }, data: { label: 'HANG UP' } },
      { id: 'change_caller_id-3', type: 'change_caller_id', data: { newCallerId: '1', mode: 'replace' } },
    ],
    edges: [{ id: 'x', source: 'auto_attendant-1', target: 'hang_up-2', sourceHandle: 'option-1' }],
  }
  const flow = read(editorDocument)
  const attendant = flow.nodes.find(({ type }) => type === 'auto_attendant')
  expect(attendant?.data).toMatchObject({ timeout: 9, options: [{ digit: '1' }, { digit: '2' }] })
  const options = attendant ? getNodeOptionOutputs(attendant) : []
  // The handle `option-1` counts from zero and becomes the id of the second option. The second
  // edge comes from the `onTimeout` field of the settings, which names its target node directly.
  expect(flow.edges.map(({ sourceHandle }) => sourceHandle)).toEqual([options[1]?.id, 'onTimeout'])
  const routing = convertFlowToRouting(flow, [])
  expect(validateRoutingSpec(routing).errors).toEqual([])
  expect(getRoutingNodesOfKind(routing, 'change_caller_id')[0]?.html).toMatchObject({
    new_caller_id_option: 'replace_caller',
  })
  // Fields that only the editor uses are not stored.
  expect(getRoutingNodesOfKind(routing, 'hang_up')[0]?.html).toEqual({ hang_up_id: null })
  // The timeout target has become a connection, so it must not be stored a second time as a
  // setting.
  expect(getRoutingNodesOfKind(routing, 'auto_attendant')[0]?.html).not.toHaveProperty('on_timeout')
})

it.each([
  ['nothing', null, false],
  ['blanks', '  ', false],
  ['a document without nodes', '[{"nodes": {"queue": []}}]', false],
  ['another text', 'a:1:{s:4:"node"}', true],
  ['a number', 5, true],
  ['a list of nothing', '[]', true],
])('reports %s as an old format only if saving would lose data', (_what, stored, isOldFormat) => {
  // The flow is empty in all these cases, so only the flag tells them apart. A document with an
  // empty list of queues has nothing to lose, whereas a list without any document counts as
  // unreadable.
  expect(parseSwitchboardData(stored)).toEqual({ flow: { nodes: [], edges: [] }, isOldFormat })
})

it('gives equal drawings the same fingerprint in any order of nodes and connections, and others another one', () => {
  const flow = createFlowWithAllTypes()
  const reversed = { nodes: flow.nodes.toReversed(), edges: flow.edges.toReversed() }
  // This holds although conversions use random numbers, because the fingerprint sorts the nodes by
  // id and counts its endpoint numbers up from a fixed start.
  expect(getFlowFingerprint(reversed, [])).toBe(getFlowFingerprint(flow, []))
  expect(getFlowFingerprint({ ...flow, edges: flow.edges.slice(1) }, [])).not.toBe(
    getFlowFingerprint(flow, []),
  )

  const text = node('sms_notification')
  if (text.type === 'sms_notification') text.data.sendFrom = '12'
  const waiting = { nodes: [text], edges: [] }
  // The sender "12" is short enough to be a group id. Its number can't be known before the groups
  // load, so there is no fingerprint yet.
  expect(getFlowFingerprint(waiting, undefined)).toBeUndefined()
  // The primary number comes second on purpose: "2" must win over "1", which is merely the first
  // in the list.
  const groups = [{ id: 12, phone_numbers: [{ number: '1' }, { number: '2', is_primary_sms: true }] }]
  expect(getFlowFingerprint(waiting, groups)).toContain('"sms_number":"2"')
})

it('sends texts from the number of a message group, although a draft contains its id', () => {
  const text = node('sms_notification')
  if (text.type === 'sms_notification') text.data.sendFrom = '12'
  // Without groups, id 12 can't be resolved and stays in the draft. The next conversion knows the
  // group and replaces the id, using its one number although it isn't marked as primary.
  const draft = read(convertFlowToRouting({ nodes: [text], edges: [] }, []))
  const written = convertFlowToRouting(draft, [{ id: 12, phone_numbers: [{ number: '2025550101' }] }])
  expect(getRoutingNodesOfKind(written, 'sms')).toMatchObject([{ html: { sms_number: '2025550101' } }])
})

it('throws if a named output has two connections', () => {
  const nodes = [node('start'), node('schedule'), node('wait'), node('hang_up')]
  const createEdge = (target: string) =>
    createFlowEdge({ source: idOf('schedule'), target, sourceHandle: 'whenOpen' })
  const edges = [createEdge(idOf('wait')), createEdge(idOf('hang_up'))]
  // A stored output holds one target, so a second connection would be lost silently. The message
  // names the output and both targets.
  expect(() => convertFlowToRouting({ nodes, edges }, [])).toThrow(/whenOpen.*wait.*vs.*hang_up/)
})

it('validates connections', () => {
  const nodes = [node('start'), node('wait'), node('auto_attendant'), node('hang_up')]
  const [start = '', wait = '', attendant = '', end = ''] = nodes.map(({ id }) => id)
  const edge = createFlowEdge({ source: wait, target: end, sourceHandle: null })
  const flow = { nodes, edges: [edge] }
  const check = (source: string, target: string, moved?: typeof edge) =>
    validateConnection(flow, { source, target, sourceHandle: null }, moved)
  expect(check(start, wait)).toBeUndefined()
  expect(check(attendant, attendant)).toBeUndefined()
  // The output of this node is also taken, but the loop is reported first.
  expect(check(wait, wait)).toMatchObject({ reason: 'intoItself' })
  expect(check(attendant, start)).toMatchObject({ reason: 'intoStart' })
  expect(check(wait, attendant)).toEqual({ reason: 'taken', edge })
  // The moved connection is recognized by identity, so it must be the very object from `edges`. A
  // copy with the same fields would still be reported as taken.
  expect(check(wait, attendant, edge)).toBeUndefined()
})

it('reports missing settings, and a missing schedule only where calls can arrive', () => {
  const outside = node('external_transfer')
  if (outside.type === 'external_transfer') outside.data.phoneNumber = '123456789'
  const text = node('sms_notification', 1)
  // Each recipient in the list is checked separately: the first is complete, but "ab" has no
  // digits.
  if (text.type === 'sms_notification') text.data.phoneNumber = '2025550111, ab'
  const nodes = [
    ...[node('start'), node('schedule'), node('schedule', 2)],
    ...[outside, node('sms_notification'), text],
  ]
  const edges = [createFlowEdge({ source: 'start', target: idOf('schedule'), sourceHandle: null })]
  const limits = getPhoneDigitLimits('production')
  // The errors follow the order of the nodes: nine digits for the transfer, nothing entered in the
  // first text message, and a bad recipient in the second.
  expect(findInvalidNodeSettings({ nodes, edges }, limits)).toMatchObject([
    { field: 'phoneNumber', message: 'numberLength' },
    { field: 'phoneNumber', message: 'generic' },
    { field: 'phoneNumber', message: 'recipientLength' },
  ])
  // Neither schedule has a selection, but nothing leads to the second one, so only the first is
  // reported.
  expect(findUnconfiguredScheduleNodes({ nodes, edges })).toEqual([{ nodeId: idOf('schedule') }])
})

it('stores the number of an external transfer without its extension', () => {
  const numbers = ['(202) 555-0143 x1', '1-202-555-0143', '+1 (202) 555-0143', '202-555-0143 (2nd floor)']
  expect(numbers.map(toTransferNumber)).toEqual(['2025550143', '12025550143', '+12025550143', '2025550143'])
  // The number has nine digits. Counting the 1 of the extension would make it ten and let it pass.
  expect(isPhoneLengthValid('202-555-014 x1', getPhoneDigitLimits('production'))).toBe(false)
  setApiEnvironment('production_uk')
  expect(toTransferNumber('020 7946 0958 ext 12')).toBe('02079460958')
  expect(toTransferNumber('+44 (0)20 7946 0958')).toBe('+442079460958')
  expect(toTransferNumber('Line 1: 020 7946 0958')).toBe('02079460958')
})

it('reports what the telephone service could not run', () => {
  const flow = createFlowWithAllTypes()
  const routing = convertFlowToRouting(flow, [])
  // Copies the other kinds into a new object, so `routing` keeps its start for the checks below.
  const { start_node: _start, ...nodes } = routing.nodes
  const messages = validateRoutingSpec({ nodes }).errors.map(({ message }) => message)
  expect(messages).toContain('Missing start_node. All switchboards must have a start_node.')
  const [queue] = getRoutingNodesOfKind(routing, NODE_TYPE_TO_KIND_MAP.queue)
  // The key has to be removed, not emptied: `null` means that no queue is selected, which the
  // validation accepts.
  Reflect.deleteProperty(queue?.html ?? {}, 'queue_id')
  if (queue?.endpoints.sources[0]) queue.endpoints.sources[0].anchor = 'Left'
  // Compares the whole list, so the two changes must cause exactly these two errors and no others.
  expect(validateRoutingSpec(routing).errors).toEqual([
    expect.objectContaining({ field: 'html.queue_id', nodeKind: 'queue' }),
    expect.objectContaining({ field: 'endpoints.sources[].anchor (On Timeout)' }),
  ])
})
