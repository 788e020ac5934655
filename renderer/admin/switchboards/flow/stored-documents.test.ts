/*
 * Sends stored documents through the reader and the writer and checks that routes and settings
 * survive. The fixtures build the same small switchboard in two formats: a start leads to node 5,
 * whose outputs can lead to the end nodes 101 and 102. The first table parses a document, moves
 * its first node, writes the result and follows the uuids from outputs to inputs. The second table
 * leaves documents aside: it creates one node from stored settings, changes its data and compares
 * the settings that are written back.
 */
import { expect, it } from 'vitest'
import { validateRoutingSpec } from './check-routing'
import type { StoredSettings } from './flow'
import { createNodeFromStoredSettings, isPlainObject, toStoredNodeSettings } from './node-settings'
import type { KnownNodeType } from './node-types'
import { parseSwitchboardData } from './read-switchboard'
import { convertFlowToRouting, getRoutingNodesOfKind, type SwitchboardRouting } from './write-routing'

/** The ids of two nodes at which calls end. */
const [A, B] = ['101', '102']
/**
 * Must build the same uuid as `storedNode` does for a `hang_up` node, or the outputs of the
 * fixtures would lead to no input.
 */
const inputOf = (id: string) => `hang_up-${id}_1000000000000`
/**
 * These records are shared by the documents of the first table. That works because
 * `parseSwitchboardData` reads a structured clone of an object and leaves the original as it is.
 */
const END_NODES = [A, B].map(id => storedNode('hang_up', id, { hang_up_id: null }))

/**
 * `html` holds the settings in their stored form. The single input gets the label "Drop", which
 * the reader doesn't copy to an edge.
 */
function storedNode(kind: string, id: string, html: StoredSettings, sources: StoredSettings[] = []) {
  const uuid = `${kind}-${id}_1000000000000`
  const targets = [{ anchor: 'Left', is_source: false, uuid, source_uuid: null, my_label: 'Drop' }]
  return { id, kind, top: '0px', left: '0px', endpoints: { sources, targets }, html }
}

/** Creates a document in which the start leads to the given node. */
function routingDocument(node: ReturnType<typeof storedNode>, kinds: StoredSettings = {}) {
  // The target is taken from the node's own input, so the start is connected whatever kind of node
  // is passed.
  const source = { uuid: 'start_node-source', target_uuid: node.endpoints.targets[0]?.uuid, my_label: 'Drag' }
  // The empty record among the targets has no uuid, so the reader drops it.
  const start_node = { id: 'start_node', kind: 'start_node', endpoints: { sources: [source], targets: [{}] } }
  // `kinds` comes last and can replace a group as well as add one. The case with two starts relies
  // on this to swap out `start_node`, which keeps its place as the first key.
  return [{ nodes: { start_node, [node.kind]: [node], hang_up: END_NODES, ...kinds } }]
}

/**
 * The uuid differs by target: 101 gives "x-5_1000000000101". It contains no option id, so such an
 * output is known by its label alone unless `otherFields`, which is spread last, overrides
 * something. Passing `uuid: undefined` removes the uuid in this way.
 */
const output = (my_label: string, target: string, otherFields: StoredSettings = {}) => ({
  ...{ anchor: 'Right', is_source: true, uuid: `x-5_${1_000_000_000_000 + Number(target)}` },
  ...{ target_uuid: inputOf(target), my_label, ...otherFields },
})
/**
 * The label says nothing about the option here, so the route can be found only through the option
 * id.
 */
const optionOutput = (id: string, target: string) =>
  output('Drag', target, { uuid: `${id}_src`, option_id: id })

/** Creates a document in the editor's format, in which the start leads to the given node. */
function editorDocument(type: string, data: StoredSettings, edges: StoredSettings[] = []) {
  // Unlike in `routingDocument`, edges name whole node ids such as "queue-5", and the targets of
  // outputs may also stand in `data`. The first edge connects the start, so `edges` needs to list
  // only what leaves the tested node.
  const position = { x: 0, y: 0 }
  return {
    nodes: [
      { id: 'start-1700000000001', type: 'start', position, data: {} },
      { id: `${type}-5`, type, position, data },
      ...[A, B].map(id => ({ id: `hang_up-${id}`, type: 'hang_up', position, data: {} })),
    ],
    edges: [
      { id: 'first', source: 'start-1700000000001', target: `${type}-5` },
      ...edges.map((edge, index) => ({ id: `edge-${index}`, source: `${type}-5`, ...edge })),
    ],
  }
}
/**
 * Without `sourceHandle`, the edge doesn't say which output it leaves. The reader then has to find
 * the output through the targets in the node's data, or refuse the document.
 */
const edgeTo = (id: string, sourceHandle?: string) => ({ target: `hang_up-${id}`, sourceHandle })

/**
 * The keys have no ids, so the reader generates them. Edges can refer to these keys only by
 * number. With "option-1" and "option-2", index 2 doesn't exist, but there are as many numbers as
 * keys, so they are matched in order: 1 to the first key and 2 to the second.
 */
const KEYS = { options: [{ digit: '1' }, { digit: '2' }] }
/**
 * The part "_option-" matters: by it the reader tells an option id from a webhook response that is
 * stored under `id`.
 */
const OPTIONS = ['5_option-1000000000001', '5_option-1000000000002'] as const
const [FIRST, SECOND] = OPTIONS
const attendant = (children: unknown[], sources: StoredSettings[]) =>
  storedNode('auto_attendant', '5', { children }, sources)

/** Where the outputs of node 5 lead, by the value of the option or the label. */
type Routes = Record<string, string>

// Each row gives a name, a stored document and the routes expected from node 5, or "old format" if
// it must be refused. Refusal is the right result where a route would otherwise be lost or
// guessed. With keys 1, 2 and 3, the handles "option-0" and "option-2" are plain indexes and give
// 1 and 3. With two keys and the lone handle "option-2", neither index nor order fits, so the
// document is refused.
it.each<[string, unknown, Routes | 'old format']>([
  [
    'an editor document whose keys are numbered from 1',
    editorDocument('auto_attendant', KEYS, [edgeTo(A, 'option-1'), edgeTo(B, 'option-2')]),
    { 1: A, 2: B },
  ],
  [
    'an editor document with a key that leads nowhere',
    editorDocument('auto_attendant', { options: [...KEYS.options, { digit: '3' }] }, [
      edgeTo(A, 'option-0'),
      edgeTo(B, 'option-2'),
    ]),
    { 1: A, 3: B },
  ],
  [
    'an editor document with a connection of a key that it lacks',
    editorDocument('auto_attendant', KEYS, [edgeTo(A, 'option-2')]),
    'old format',
  ],
  [
    'an editor document whose connections name the options by their older ids',
    editorDocument('auto_attendant', { options: OPTIONS.map((id, index) => ({ id, digit: index + 1 })) }, [
      edgeTo(A, `auto_attendant-${FIRST}`),
      edgeTo(B, SECOND),
    ]),
    { 1: A, 2: B },
  ],
  [
    'an editor document with a connection of an option id that it lacks',
    editorDocument('auto_attendant', { options: [{ id: FIRST, digit: '1' }] }, [edgeTo(A, SECOND)]),
    'old format',
  ],
  [
    'an editor document whose options are stored as an object',
    editorDocument('auto_attendant', { options: { 1: { digit: '1' } } }),
    'old format',
  ],
  [
    'an editor document whose nodes name the targets of their options',
    editorDocument('call_distribution', {
      options: [{ weight: 70 }, { weight: 30 }],
      'option-0': `hang_up-${A}`,
      'option-1': `hang_up-${B}`,
    }),
    { 70: A, 30: B },
  ],
  [
    'an editor document whose nodes name the targets of their outputs',
    editorDocument('day_night', { dayPath: `hang_up-${A}`, night_path: `hang_up-${B}` }),
    { 'When Open': A, 'When Closed': B },
  ],
  [
    'an editor document with connections that name no output',
    editorDocument('day_night', { whenClosed: `hang_up-${A}`, whenOpen: `hang_up-${B}` }, [
      edgeTo(A),
      edgeTo(B),
    ]),
    { 'When Open': B, 'When Closed': A },
  ],
  [
    'an editor document whose connections and nodes differ',
    editorDocument('day_night', { whenOpen: `hang_up-${A}` }, [edgeTo(B, 'whenOpen')]),
    { 'When Open': B },
  ],
  [
    'an editor document with a connection of no known output',
    editorDocument('day_night', {}, [edgeTo(A)]),
    'old format',
  ],
  [
    'an editor document with older names for the responses of a webhook',
    editorDocument(
      'interactive_webhook',
      { options: [{ option: '4', id: FIRST }, { option_id: 5 }, { id: '6' }] },
      [edgeTo(A, 'option-0'), edgeTo(B, 'option-2')],
    ),
    { 4: A, 6: B },
  ],
  [
    'responses of a webhook outside of the limits',
    routingDocument(
      storedNode(
        'interactive_webhook',
        '5',
        { children: [{}, { id: FIRST, option_id: '12345' }, { id: SECOND, option_id: '23456' }] },
        [optionOutput(FIRST, A), optionOutput(SECOND, B)],
      ),
    ),
    { 12345: A, 23456: B },
  ],
  [
    'keys with leading zeros',
    routingDocument(
      attendant(
        [{}, { id: FIRST, press_id: '007' }, { id: SECOND, press_id: 7 }],
        [optionOutput(FIRST, A), optionOutput(SECOND, B)],
      ),
    ),
    { '007': A, 7: B },
  ],
  [
    'options without the empty first record',
    routingDocument(
      attendant(
        [
          { id: FIRST, press_id: '1' },
          { id: SECOND, press_id: '2' },
        ],
        [optionOutput(FIRST, A), optionOutput(SECOND, B)],
      ),
    ),
    { 1: A, 2: B },
  ],
  [
    'outputs that do not name their options',
    routingDocument(
      attendant(
        [{}, { id: FIRST, press_id: '1' }, { id: SECOND, press_id: '2' }],
        [output('Drag', A), output('Drag', B), output('On Timeout', A)],
      ),
    ),
    { 1: A, 2: B, 'On Timeout': A },
  ],
  [
    'fewer outputs than options, without the names of these',
    routingDocument(
      attendant([{}, { id: FIRST, press_id: '1' }, { id: SECOND, press_id: '2' }], [output('Drag', A)]),
    ),
    'old format',
  ],
  [
    'a connection of an option that is missing',
    routingDocument(
      attendant([{}, { id: FIRST, press_id: '1' }], [optionOutput(FIRST, A), optionOutput(SECOND, B)]),
    ),
    'old format',
  ],
  [
    'the only output of a directory under another label',
    routingDocument(storedNode('dial_name', '5', { lookup_id: 'username' }, [output('Drag', A)])),
    { Drag: A },
  ],
  [
    'two outputs of a directory',
    routingDocument(
      storedNode('dial_name', '5', { lookup_id: 'username' }, [output('Invalid', A), output('Drag', B)]),
    ),
    { Invalid: A, Drag: B },
  ],
  [
    'two starts',
    routingDocument(storedNode('queue', '5', {}), {
      start_node: ['start_node', '1'].map(id => storedNode('start_node', id, {}, [output('Drag', A)])),
    }),
    'old format',
  ],
  [
    'a connected output without a uuid',
    routingDocument(
      storedNode('queue', '5', { queue_id: '9' }, [output('On Escape', A, { uuid: undefined })]),
    ),
    { 'On Escape': A },
  ],
  [
    'a connection that names only the node',
    routingDocument(storedNode('wait', '5', {}, [output('Drag', A, { target_uuid: `hang_up-${A}` })])),
    { Drag: A },
  ],
  [
    'a node that is stored twice',
    routingDocument(storedNode('queue', '5', { queue_id: '9' }), {
      wait: [storedNode('wait', '6', { duration: '5' }), storedNode('wait', '6', { duration: '5' })],
    }),
    {},
  ],
  [
    'two nodes with the same id',
    routingDocument(storedNode('queue', '5', { queue_id: '9' }), {
      wait: [storedNode('wait', '6', { duration: '5' }), storedNode('wait', '6', { duration: '7' })],
    }),
    'old format',
  ],
  [
    'options that are stored as an object with their index as the key',
    routingDocument(storedNode('auto_attendant', '5', { children: { 1: { id: FIRST, press_id: '1' } } })),
    'old format',
  ],
  [
    'a node without an id',
    routingDocument(storedNode('queue', '5', {}), {
      wait: [{ ...storedNode('wait', '6', {}), id: undefined }],
    }),
    'old format',
  ],
  [
    'nodes that are stored by their id',
    routingDocument(storedNode('queue', '5', {}), { wait: { 6: storedNode('wait', '6', {}) } }),
    'old format',
  ],
  [
    'several extensions for a rollover',
    routingDocument(
      storedNode('transfer_rollover', '5', { transfer_rollover_id: '1001', extensions: ['1002', '1003'] }, [
        output('Busy', A),
      ]),
    ),
    { Busy: A },
  ],
  [
    'settings outside of the limits',
    routingDocument(
      storedNode(
        'call_distribution',
        '5',
        { timeout: '300', children: [{}, { id: FIRST, weight_id: 0 }, { id: SECOND, weight_id: '100' }] },
        [optionOutput(FIRST, A), optionOutput(SECOND, B)],
      ),
    ),
    { 0: A, 100: B },
  ],
  [
    'a setting that is empty',
    routingDocument(
      storedNode('external_number', '5', { number: '2025550188', press_1: null, timeout: 2 }, [
        output('Drag', A),
      ]),
    ),
    { Drag: A },
  ],
])('keeps every route when a node is moved: %s', (_what, stored, expected) => {
  const { flow, isOldFormat } = parseSwitchboardData(stored)
  expect(isOldFormat).toBe(expected === 'old format')
  // Nothing more can be compared for a refused document, as its flow is empty.
  if (isOldFormat) return
  // The first node is the start, because both fixtures list it before the others.
  const [first, ...others] = flow.nodes
  if (!first) throw new Error('The document has no node.')
  // Makes a new node object with another position and the same `data`, so a difference in the
  // routes or settings can't come from an edited setting.
  const moved = { ...first, position: { x: first.position.x + 20, y: 0 } }
  const written = convertFlowToRouting({ ...flow, nodes: [moved, ...others] }, [])
  // Holds for the rows with settings outside of the limits too: a stored value such as the timeout
  // "300" has to be written back without an error from the validation.
  expect(validateRoutingSpec(written).errors).toEqual([])
  // Ids are compared in their stored form, so "queue-5" in the flow must be written as "5" again.
  expect(listRoutes(written, 'start_node')).toEqual({ Drag: '5' })
  // Compares the whole record, so an additional route fails as well as a lost one. The row with
  // the node that is stored twice expects `{}`, since node 5 has no outputs there.
  expect(listRoutes(written, '5')).toEqual(expected)
  // Only the routing fixtures are arrays; editor documents name their settings differently and
  // can't be compared directly. `toMatchObject` lets the writer add settings, but a stored one
  // must come back with the same value and type.
  if (Array.isArray(stored)) expect(listSettings(written)).toMatchObject(listSettings(stored[0]))
})

// The columns are the name, the node type, the stored settings, the change to the node's data and
// the settings expected afterwards. Types show what was rewritten: a changed weight of 1 becomes
// the string "1", while the untouched weight stays the number 0. In that row, `stored` carries the
// original record of each option, so `note` survives although the options are reordered.
it.each<[string, KnownNodeType, StoredSettings, object, StoredSettings]>([
  [
    'a setting that was empty',
    'transfer_and_continue',
    { extension_id: '9', timeout: null },
    { timeout: 20 },
    { extension_id: '9', timeout: '20' },
  ],
  [
    'a setting that the user empties',
    'transfer_and_continue',
    { extension_id: 9, timeout: 300 },
    { timeout: null },
    { extension_id: 9, timeout: '20' },
  ],
  [
    'a setting under its older name',
    'transfer',
    { line_id: null, extension_id: '8' },
    { extensionId: '9' },
    { line_id: '9' },
  ],
  [
    'one of several extensions',
    'transfer_and_rollover',
    { transfer_rollover_id: '7', extensions: ['8', '9'], timeout: 900 },
    { extensions: ['8', '9'] },
    { transfer_rollover_id: '8', extensions: ['8', '9'], timeout: 900 },
  ],
  [
    'the value of one option',
    'call_distribution',
    { timeout: '50', children: [{}, { id: 'a', weight_id: 0 }, { id: 'b', weight_id: 0, note: 'x' }] },
    {
      options: [
        { id: 'b', weight: 0, stored: { id: 'b', weight_id: 0, note: 'x' } },
        { id: 'a', weight: 1, stored: { id: 'a', weight_id: 0 } },
      ],
    },
    { timeout: '50', children: [{}, { id: 'b', weight_id: 0, note: 'x' }, { id: 'a', weight_id: '1' }] },
  ],
])('writes what the user changed, and nothing else: %s', (_what, type, html, change, expected) => {
  const node = createNodeFromStoredSettings(type, { id: `${type}-5`, position: { x: 0, y: 0 } }, { html })
  // The assignment is shallow, so a row that changes one option has to give the complete list of
  // options.
  Object.assign(node.data, change)
  // `toEqual` also fails for an additional setting with a value, so defaults that the writer fills
  // in without need would show up here.
  expect(toStoredNodeSettings(node, [])).toEqual(expected)
})

/**
 * Routes are keyed by the option's value, or by the label if the output has no option. Ids would
 * be no use as keys, because some are generated while reading. If two outputs had the same key,
 * the later one would replace the earlier.
 */
function listRoutes(routing: SwitchboardRouting, id: string): Routes {
  const nodes = Object.keys(routing.nodes).flatMap(kind => getRoutingNodesOfKind(routing, kind))
  const node = nodes.find(other => other.id === id)
  const children = [node?.html?.children ?? []].flat().filter(isPlainObject)
  return Object.fromEntries(
    (node?.endpoints.sources ?? []).flatMap(({ option_id, my_label, target_uuid }) => {
      // The uuid must equal that of an input exactly. There is no fallback to the node's id as in
      // the reader, so a route counts only if the written document itself connects both ends.
      const target = nodes.find(({ endpoints }) => endpoints.targets.some(({ uuid }) => uuid === target_uuid))
      const option = option_id && children.find(child => child.id === option_id)
      const { press_id, weight_id, option_id: responseId } = option || {}
      // `??` keeps a weight of 0, which gives the key "0"; with `||` it would fall through to the
      // label. Keys aren't converted to numbers, so "007" and 7 remain two routes.
      return target_uuid && target
        ? [[String(press_id ?? weight_id ?? responseId ?? my_label), target.id]]
        : []
    }),
  )
}

/** Returns the settings of each node, and those of its options by their id. */
function listSettings(routing: SwitchboardRouting): StoredSettings {
  // The options are taken out of their list and keyed by id. Otherwise a list that gains or lacks
  // the empty first record would differ in length and fail, although no option has changed.
  // Records without an id are left out, and `html` defaults to `{}` because the start of the
  // fixture has none.
  const nodes = Object.keys(routing.nodes).flatMap(kind => getRoutingNodesOfKind(routing, kind))
  return Object.fromEntries(
    nodes.map(({ id, html: { children, ...settings } = {} }) => [
      id,
      {
        ...settings,
        ...Object.fromEntries(
          [children ?? []]
            .flat()
            .filter(isPlainObject)
            .flatMap(child => (child.id ? [[child.id, child]] : [])),
        ),
      },
    ]),
  )
}
