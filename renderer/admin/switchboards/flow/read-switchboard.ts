// What the service has stored of a switchboard, in whatever form, as the editor draws it.
import { createEdge, EMPTY_FLOW, type FlowData, type FlowEdge, type FlowNode, type Settings } from './flow'
import { isSettings, listOptions, readNode } from './node-settings'
import { findNodeType, getFixedHandles, NODE_TYPE_TO_KIND_MAP, ROUTING_KIND_ORDER } from './node-types'
import { parseLiteral } from './read-literal'
import { convertRoutingToFlow } from './read-routing'
import { readText } from './stored-values'

interface StoredFlow {
  flow: FlowData
  /** Something stands there that this editor can't draw. To save over it would be to lose it. */
  isOldFormat: boolean
}

/** Never fails: what can't be read is of an old format. */
export function parseSwitchboardData(stored: unknown): StoredFlow {
  const isBlank = stored == null || (typeof stored === 'string' && stored.trim() === '')
  if (isBlank) return { flow: EMPTY_FLOW, isOldFormat: false }
  try {
    const document = typeof stored === 'string' ? parseText(stored) : structuredClone(stored)
    const flow = readEditorGraph(document) ?? convertRoutingToFlow(document)
    if (flow) return { flow, isOldFormat: false }
  } catch (error) {
    console.warn('A switchboard could not be read:', error)
  }
  return { flow: EMPTY_FLOW, isOldFormat: true }
}

function parseText(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch (error) {
    if (!text.trim().startsWith('[')) throw error
    return parseLiteral(text)
  }
}

/** Some versions have stored the drawing itself, with camel-case settings and what they lead to among them. */
function readEditorGraph(document: unknown): FlowData | undefined {
  if (!isSettings(document) || !Array.isArray(document.nodes) || !Array.isArray(document.edges))
    return undefined
  const drawn = document.nodes.filter(isSettings).flatMap(node => readDrawnNode(node) ?? [])
  const ids = new Set(drawn.map(({ node }) => node.id))
  const edges = new Map<string, FlowEdge>()
  const add = (edge: Omit<FlowEdge, 'id'>) => {
    if (!ids.has(edge.source) || !ids.has(edge.target)) return
    const { id, ...rest } = createEdge(edge)
    if (!edges.has(id)) edges.set(id, { id, ...rest })
  }
  const options = new Map(drawn.map(({ node }) => [node.id, listOptions(node)]))
  for (const edge of document.edges.filter(isSettings)) {
    const source = String(edge.source)
    const handle = readText(edge.sourceHandle)
    const label = readText(edge.label)
    const place = handle?.match(/^option-(\d+)$/)?.[1]
    const sourceHandle = place === undefined ? handle : options.get(source)?.[Number(place)]?.id
    if (sourceHandle === undefined) continue
    add({ source, target: String(edge.target), sourceHandle, ...(label && { label }) })
  }
  const isTaken = (source: string, handle: string) =>
    [...edges.values()].some(edge => edge.source === source && edge.sourceHandle === handle)
  for (const { node, data } of drawn) {
    if (node.type === 'unknown') continue
    for (const { handle } of getFixedHandles(NODE_TYPE_TO_KIND_MAP[node.type])) {
      const target = readText(data[handle]) ?? readText(data[toStoredName(handle)])
      if (target && !isTaken(node.id, handle)) add({ source: node.id, target, sourceHandle: handle })
    }
  }
  return { nodes: drawn.map(({ node }) => node), edges: [...edges.values()] }
}

function readDrawnNode(drawn: Settings): { node: FlowNode; data: Settings } | undefined {
  const id = readText(drawn.id)
  const type = readText(drawn.type)
  if (!id || !type) return undefined
  const data = isSettings(drawn.data) ? drawn.data : {}
  if (data.deleted === true || data.shouldExcludeFromSave === true) return undefined
  const position = isSettings(drawn.position) ? drawn.position : {}
  const place = { id, position: { x: Number(position.x) || 0, y: Number(position.y) || 0 } }
  const known = findNodeType(type) ?? findNodeType(Reflect.get(NODE_TYPE_TO_KIND_MAP, type) ?? '')
  return {
    data,
    node: known
      ? readNode(known, place, { html: toStoredSettings(data) })
      : { ...place, type: 'unknown', data: { kind: type, settings: data } },
  }
}

/** Where the drawing has another word than the stored document. */
const STORED_NAMES: Record<string, string> = {
  targetSwitchboardId: 'dial_plan_id',
  autoReplyToCaller: 'auto_reply',
  sendFrom: 'sms_number',
  requireOneToConnect: 'press_1',
  allowExtensionAsOption: 'iwebhook_allow_extension_dialing',
}

/** What only the drawing knows, and where its outputs lead: the connections tell that. */
const OF_DRAWING = new Set([
  ...'label mode status validationErrors holidays onBusinessHours onAfterHours queueMusic'.split(' '),
  ...ROUTING_KIND_ORDER.flatMap(kind =>
    getFixedHandles(kind).flatMap(({ handle }) => [handle, toStoredName(handle)]),
  ),
])

function toStoredSettings({ options, url, phoneNumber, messageType, ...data }: Settings): Settings {
  const settings = Object.entries(data)
    .filter(([name]) => !OF_DRAWING.has(name))
    .map(([name, value]) => [STORED_NAMES[name] ?? toStoredName(name), value])
  const types: readonly unknown[] = ['Missed call', 'Incoming call', 'Voicemail', 'Custom']
  return {
    ...Object.fromEntries(settings),
    ...(url !== undefined && { notify_url: url, iwebhook_url: url }),
    ...(phoneNumber !== undefined && { number: phoneNumber, sms_recipient: phoneNumber }),
    ...(messageType !== undefined && { option: types.indexOf(messageType) + 1 }),
    ...(data.toggleCode !== undefined && { choice_id: readText(data.toggleCode)?.replace('*', '') }),
    ...(Array.isArray(options) && {
      children: [
        {},
        ...options.filter(isSettings).map(({ id, digit, weight, value }) => ({
          id,
          press_id: digit,
          weight_id: weight,
          option_id: value,
        })),
      ],
    }),
  }
}

function toStoredName(name: string): string {
  return name.replace(/[A-Z]/g, letter => `_${letter.toLowerCase()}`)
}
