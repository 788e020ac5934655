// Reads documents in which some versions stored the editor's own data: camel-case settings, with the targets of the
// outputs among them. Nodes and connections that can't be read are an error: saving the document would delete them.
import { deepEqual } from '@/core/formats/deep-equal'
import { generateNodeOptionId } from './endpoint-ids'
import {
  createFlowEdge,
  type FlowData,
  type FlowEdge,
  type FlowNode,
  getStoredNodeKind,
  type StoredSettings,
} from './flow'
import { createNodeFromGraphSettings, isPlainObject, removeNodeTypeFromOptionId } from './node-settings'
import {
  DIAL_BY_NAME_FIXED_HANDLE,
  findNodeTypeNameByKind,
  getFixedNodeHandles,
  type KnownNodeType,
  NODE_TYPE_TO_KIND_MAP,
  OPTION_KINDS,
  ROUTING_KIND_ORDER,
} from './node-types'
import { isNonEmptyValue, readInteger, readStoredText } from './stored-values'

interface StoredNode {
  node: FlowNode
  data: StoredSettings
  options: readonly StoredOption[]
}

interface StoredOption {
  /** `undefined` for an option that is left out. Its index in the list still counts. */
  id?: string
  value: string | null
}

interface Connection {
  target: string
  handle: string | null
  label?: string | null
  /** Whether the target comes from the data of the node instead of an edge. */
  isFromData?: boolean
}

/** Reads a document with the lists `nodes` and `edges`. Returns `undefined` for any other value. */
export function convertStoredGraphToFlow(document: unknown): FlowData | undefined {
  if (!isPlainObject(document) || !Array.isArray(document.nodes) || !Array.isArray(document.edges))
    return undefined
  const stored = new Map<string, StoredNode>()
  for (const entry of document.nodes.filter(isNonEmptyValue).flatMap(node => readStoredNode(node) ?? [])) {
    const { id } = entry.node
    const first = stored.get(id)
    if (first && !deepEqual(first.data, entry.data)) throw new Error(`Two nodes have the id "${id}".`)
    if (!first) stored.set(id, entry)
  }
  const nodes = [...stored.values()].map(({ node }) => node)
  if (nodes.filter(({ type }) => type === 'start').length > 1) throw new Error('The document has two starts.')

  const connections = new Map<string, Connection[]>(nodes.map(({ id }) => [id, []]))
  for (const edge of document.edges.filter(isPlainObject)) {
    const target = String(edge.target)
    const connection = {
      target,
      handle: readStoredText(edge.sourceHandle),
      label: readStoredText(edge.label),
    }
    if (stored.has(target)) connections.get(String(edge.source))?.push(connection)
  }
  const edges = [...stored.values()].flatMap(entry => {
    const namedTargets = listNamedTargets(entry).filter(({ target }) => stored.has(target))
    return readEdges(entry, connections.get(entry.node.id) ?? [], namedTargets)
  })
  return { nodes, edges: [...new Map(edges.map(edge => [edge.id, edge])).values()] }
}

/** Returns `undefined` for a node that is marked as deleted. */
function readStoredNode(stored: unknown): StoredNode | undefined {
  const { id, type, data: own, position } = isPlainObject(stored) ? stored : {}
  const data = isPlainObject(own) ? own : {}
  if (data.deleted === true || data.shouldExcludeFromSave === true) return undefined
  const name = readStoredText(type)
  const nodeId = readStoredText(id)
  if (!nodeId || !name) throw new Error('A node has no id or no type.')
  const { x, y } = isPlainObject(position) ? position : {}
  const placement = { id: nodeId, position: { x: Number(x) || 0, y: Number(y) || 0 } }
  const knownType =
    findNodeTypeNameByKind(name) ?? findNodeTypeNameByKind(Reflect.get(NODE_TYPE_TO_KIND_MAP, name) ?? '')
  if (!knownType) {
    return {
      data,
      options: [],
      node: { ...placement, type: 'unknown', data: { kind: name, settings: data } },
    }
  }
  const options = listStoredOptions(knownType, nodeId, data)
  return {
    data,
    options,
    node: createNodeFromGraphSettings(knownType, placement, toStoredSettings(knownType, data, options)),
  }
}

/** Fields that have another name in the document that the telephone service runs. */
const STORED_NAMES: Record<string, string> = {
  targetSwitchboardId: 'dial_plan_id',
  autoReplyToCaller: 'auto_reply',
  sendFrom: 'sms_number',
  requireOneToConnect: 'press_1',
  allowExtensionAsOption: 'iwebhook_allow_extension_dialing',
}

/** Older names of the fields that contain the target of an output, by the output's handle. */
const OLDER_HANDLE_NAMES: Record<string, string> = { whenOpen: 'dayPath', whenClosed: 'nightPath' }

function listHandleNames(handle: string): string[] {
  return [handle, OLDER_HANDLE_NAMES[handle] ?? handle].flatMap(name => [name, toStoredName(name)])
}

/** Fields that only the editor uses, and the targets of outputs, which are read as connections. */
const EDITOR_FIELDS = new Set([
  ...'label mode status validationErrors holidays onBusinessHours onAfterHours queueMusic children'.split(
    ' ',
  ),
  ...ROUTING_KIND_ORDER.flatMap(kind =>
    getFixedNodeHandles(kind).flatMap(({ handle }) => listHandleNames(handle)),
  ),
])

function toStoredSettings(
  type: KnownNodeType,
  { options: _, url, phoneNumber, messageType, ...data }: StoredSettings,
  options: readonly StoredOption[],
): StoredSettings {
  const settings = Object.entries(data)
    .filter(([name]) => !EDITOR_FIELDS.has(name))
    .map(([name, value]) => [STORED_NAMES[name] ?? toStoredName(name), value])
  const types: readonly unknown[] = ['Missed call', 'Incoming call', 'Voicemail', 'Custom']
  const valueName = OPTION_VALUES[type]?.name
  return {
    ...Object.fromEntries(settings),
    ...(url !== undefined && { [type === 'webhook' ? 'notify_url' : 'iwebhook_url']: url }),
    ...(phoneNumber !== undefined && {
      [type === 'external_transfer' ? 'number' : 'sms_recipient']: phoneNumber,
    }),
    ...(messageType !== undefined && { option: types.indexOf(messageType) + 1 }),
    ...(type === 'change_caller_id' &&
      data.mode !== undefined && {
        new_caller_id_option: data.mode === 'replace' ? 'replace_caller' : 'six_char',
      }),
    ...(data.toggleCode !== undefined && { choice_id: readStoredText(data.toggleCode)?.replace('*', '') }),
    ...(valueName && {
      children: options.filter(({ id }) => id).map(({ id, value }) => ({ id, [valueName]: value })),
    }),
  }
}

function toStoredName(name: string): string {
  return name.replace(/[A-Z]/g, letter => `_${letter.toLowerCase()}`)
}

const OPTION_VALUES: {
  [Type in KnownNodeType]?: { name: string; read: (option: StoredSettings) => unknown }
} = {
  auto_attendant: { name: 'press_id', read: ({ digit, press_id }) => digit ?? press_id },
  call_distribution: { name: 'weight_id', read: ({ weight, weight_id }) => weight ?? weight_id },
  interactive_webhook: { name: 'option_id', read: readResponseValue },
}

/** Returns the webhook's response that selects an option. Versions of the editor stored it under different names. */
function readResponseValue({ value, option, option_id, id, label: _, ...others }: StoredSettings): unknown {
  const idValue = isOptionId(id) ? null : id
  return [value, option, option_id, idValue, ...Object.values(others)].find(
    found => readStoredText(found) !== null,
  )
}

const isOptionId = (id: unknown): id is string => typeof id === 'string' && id.includes('_option-')

function listStoredOptions(type: KnownNodeType, nodeId: string, { options, children }: StoredSettings) {
  const lists: unknown[] = [options, children]
  const stored = lists.find(Array.isArray) ?? lists.find(isNonEmptyValue)
  if (OPTION_VALUES[type] && isPlainObject(stored))
    throw new Error(`The options of the node "${nodeId}" are no list.`)
  // Only `children` begins with an empty record.
  const records: unknown[] = Array.isArray(stored) ? stored : []
  const [first, ...others] = records
  return (records === options || isNonEmptyValue(first) ? records : others)
    .map(record => (isPlainObject(record) ? record : {}))
    .map((option): StoredOption => {
      const value = readStoredText(OPTION_VALUES[type]?.read(option))
      if (type === 'interactive_webhook' && value === null) return { value }
      const own = isOptionId(option.id) ? removeNodeTypeFromOptionId(readStoredText(option.id)) : null
      return { id: own ?? generateNodeOptionId(nodeId), value }
    })
}

const OPTION_HANDLE = /^option-(\d+)$/

function listNamedTargets({ node, data }: StoredNode): Connection[] {
  const kind = getStoredNodeKind(node)
  const optionHandles = OPTION_KINDS.includes(kind)
    ? Object.keys(data).filter(name => OPTION_HANDLE.test(name))
    : []
  return [...getFixedNodeHandles(kind).map(({ handle }) => handle), ...optionHandles].flatMap(handle => {
    const target = listHandleNames(handle)
      .map(name => data[name])
      .find(value => typeof value === 'string')
    return target === undefined ? [] : [{ handle, target, isFromData: true }]
  })
}

/** Returns the connections of a node. If an edge and the node's data contradict each other, the edge counts. */
function readEdges(
  { node, options }: StoredNode,
  edges: readonly Connection[],
  namedTargets: readonly Connection[],
): FlowEdge[] {
  const fixed = getFixedNodeHandles(getStoredNodeKind(node)).map(({ handle }) => handle)
  const findFixed = (name: string | null) =>
    fixed.find(handle => name !== null && listHandleNames(handle).includes(name))
  const connections = edges.map(edge => ({ ...edge, handle: findFixed(edge.handle) ?? edge.handle }))
  for (const connection of namedTargets) {
    if (connections.some(({ handle }) => handle === connection.handle)) continue
    const unnamed = connections.find(({ handle, target }) => !handle && target === connection.target)
    if (unnamed) unnamed.handle = connection.handle
    else connections.push(connection)
  }

  const numbers = connections.flatMap(({ handle }) => readOptionNumber(handle) ?? [])
  const findNumberedOption = matchOptions(numbers, options, node.type === 'auto_attendant')
  const findHandle = (handle: string | null): string | null | undefined => {
    const number = readOptionNumber(handle)
    if (number !== undefined) return findNumberedOption(number)
    if (isOptionId(handle))
      return options.find(({ id }) => id && id === removeNodeTypeFromOptionId(handle))?.id
    return handle ?? (node.type === 'dial_by_name' ? DIAL_BY_NAME_FIXED_HANDLE.handle : null)
  }
  const hasOnlyNamedOutputs = fixed.length > 0 || OPTION_KINDS.includes(getStoredNodeKind(node))
  return connections.flatMap(({ target, handle, label, isFromData }) => {
    const sourceHandle = findHandle(handle)
    if (sourceHandle === undefined || (sourceHandle === null && hasOnlyNamedOutputs)) {
      const isRepeated = !handle && connections.some(other => other.handle && other.target === target)
      if (isFromData || isRepeated) return []
      throw new Error(`A connection of the node "${node.id}" leaves no known output.`)
    }
    return [createFlowEdge({ source: node.id, target, sourceHandle, ...(label && { label }) })]
  })
}

function readOptionNumber(handle: string | null): number | undefined {
  const number = handle?.match(OPTION_HANDLE)?.[1]
  return number === undefined ? undefined : Number(number)
}

/**
 * Returns a function that finds the id of an option by the number in the handle of its edge. Usually, the number is the
 * index of the option. Where it isn't, but every option is connected, the numbers have the same order as the options.
 */
function matchOptions(
  connected: readonly number[],
  options: readonly StoredOption[],
  isByKey: boolean,
): (number: number) => string | undefined {
  const numbers = [...new Set(connected)].sort((one, other) => one - other)
  const usable = options.filter(({ id, value }) => id && value !== null)
  if (numbers.length !== usable.length || numbers.every(number => options[number]?.id)) {
    return number => options[number]?.id
  }
  const getSortKey = ({ value }: StoredOption) => readInteger(value) ?? LAST_KEY
  const inOrder = isByKey ? usable.toSorted((one, other) => getSortKey(one) - getSortKey(other)) : usable
  return number => inOrder[numbers.indexOf(number)]?.id
}

/** The sort position of keys such as "*", which follow the digits. */
const LAST_KEY = 10_000
