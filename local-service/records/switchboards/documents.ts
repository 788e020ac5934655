// Writes switchboard documents in the format of the telephone service, from a short notation.
import { NODE_KINDS_EXCEPT_START, SETTINGS } from './kinds'

interface NodeNotation {
  kind: string
  id: number
  at: [x: number, y: number]
  html?: object
  /** The connections of its outputs: the label or the index of an option, and the id of the connected node. */
  to?: Record<string, number>
}

const FIXED_OUTPUTS: Record<string, [label: string, anchor: string][]> = {
  schedule: [
    ['Open', 'TopRight'],
    ['Closed', 'Right'],
    ['Holiday', 'BottomRight'],
  ],
  day_night: [
    ['When Open', 'TopRight'],
    ['When Closed', 'BottomRight'],
  ],
  queue: [
    ['On Timeout', 'TopRight'],
    ['On Escape', 'BottomRight'],
  ],
  transfer_rollover: [
    ['No Answer', 'TopRight'],
    ['Busy', 'BottomRight'],
  ],
  auto_attendant: [
    ['On Timeout', 'TopRight'],
    ['On Invalid', 'TopLeft'],
  ],
  interactive_webhook: [
    ['On Timeout', 'TopRight'],
    ['On Invalid', 'TopLeft'],
  ],
  ai_agent_v1: [['On Error', 'Right']],
}
const FINAL_NODE_KINDS = ['direct_line', 'leave_voicemail', 'hang_up', 'jump_to_dial_plan', 'conference_room']

/** Creates the document. The first part is the start node. */
export function createSwitchboardDocument([start, ...parts]: NodeNotation[]): object[] {
  let number = 2_000_000_000_000
  const createNumber = () => number++
  const all = start ? [start, ...parts] : parts
  const reached = new Set(all.flatMap(({ to = {} }) => Object.values(to)))
  const inputs = new Map(
    all.filter(({ id }) => reached.has(id)).map(({ kind, id }) => [id, `${kind}-${id}_${createNumber()}`]),
  )
  const sourceOf = new Map<string, string>()
  const nodes: Record<string, object | object[]> = Object.fromEntries(
    NODE_KINDS_EXCEPT_START.map(kind => [kind, []]),
  )
  const partsWithSources = all.map(part => {
    const { kind, id, html = {}, to = {} } = part
    const isStart = part === start
    const createSource = (label: string, anchor: string, option?: string) => {
      const target = inputs.get(to[label] ?? 0) ?? null
      const uuid = isStart
        ? 'start_node-source'
        : option
          ? `${option}_src`
          : `${kind}-${id}_${createNumber()}`
      if (target && !sourceOf.has(target)) sourceOf.set(target, uuid)
      return {
        anchor,
        is_source: true,
        uuid,
        target_uuid: target,
        my_label: option ? 'Drag' : label,
        ...(option && { option_id: option }),
      }
    }
    const children: unknown = Reflect.get(html, 'children')
    const options = (Array.isArray(children) ? children.slice(1) : []).map((child, index) => {
      const option = String(child.id)
      return { ...createSource(String(index), 'Right', option) }
    })
    const sources = [
      ...options,
      ...(FIXED_OUTPUTS[kind] ?? []).map(([label, anchor]) => createSource(label, anchor)),
      ...['Drag', 'Invalid'].filter(label => to[label]).map(label => createSource(label, 'Right')),
    ]
    return { part, isStart, sources, html: { ...SETTINGS[kind], ...html } }
  })
  for (const { part, isStart, sources, html } of partsWithSources) {
    const { kind, id, at } = part
    const input = inputs.get(id)
    const node = {
      id: isStart ? 'start_node' : String(id),
      kind,
      top: `${at[1]}px`,
      left: `${at[0]}px`,
      width: '220px',
      height: isStart ? '50px' : '121.81922px',
      endpoints: {
        sources: sources.length === 0 && FINAL_NODE_KINDS.includes(kind) ? [{}] : sources,
        targets: input
          ? [
              {
                anchor: 'Left',
                is_source: false,
                uuid: input,
                source_uuid: sourceOf.get(input) ?? null,
                my_label: 'Drop',
              },
            ]
          : isStart
            ? [{}]
            : [],
      },
      ...(!isStart && { html }),
    }
    if (isStart) nodes.start_node = node
    else nodes[kind] = [...[nodes[kind] ?? []].flat(), node]
  }
  return [{ nodes }]
}
