import { expect, it } from 'vitest'
import { SwitchboardDrawingStore } from './switchboard-drawing-store'

const ORIGIN = { x: 0, y: 0 }

it('moves either end of a connection, except to an output that leads to another node', () => {
  const drawing = new SwitchboardDrawingStore({ nodes: [], edges: [] })
  const [first, second, end] = (['wait', 'wait', 'hang_up'] as const).map(type => drawing.add(type, ORIGIN))
  if (!first || !second || !end) throw new Error('A node is missing.')
  const createConnection = (source: string, target: string) => ({ source, target, sourceHandle: null })
  drawing.connect(createConnection(first, end))
  drawing.connect(createConnection(first, second))
  expect(drawing.flowIndex.findEdge(first, null)?.target).toBe(second)

  const moved = drawing.flowIndex.findEdge(first, null)
  expect(drawing.connect(createConnection(second, end), moved)).toBeUndefined()
  expect(drawing.flow.edges).toEqual([expect.objectContaining(createConnection(second, end))])
  drawing.connect(createConnection(first, end))
  expect(
    drawing.connect(createConnection(second, end), drawing.flowIndex.findEdge(first, null)),
  ).toMatchObject({
    reason: 'taken',
  })
})

it('numbers the nodes that share their name, and no others', () => {
  const drawing = new SwitchboardDrawingStore({ nodes: [], edges: [] })
  const ids = (['queue', 'wait', 'queue'] as const).map(type => drawing.add(type, ORIGIN))
  const readNumbers = () => ids.map(id => drawing.flowIndex.findNumber(id))
  expect(readNumbers()).toEqual([1, undefined, 2])
  drawing.remove(ids[0] ?? '')
  expect(readNumbers()).toEqual([undefined, undefined, undefined])
})

it('places a new node beside the others, where the user sees it', () => {
  const drawing = new SwitchboardDrawingStore({ nodes: [], edges: [] })
  const area = { x: 0, y: 0, width: 1200, height: 800 }
  const preferredPosition = { x: 450, y: -100 }
  for (let count = 0; count < 8; count++) drawing.add('wait', preferredPosition, area)
  const positions = drawing.flow.nodes.map(({ position }) => position)
  expect(positions[0]).toEqual(preferredPosition)
  const isCovered = positions.some((one, index) =>
    positions.slice(index + 1).some(({ x, y }) => Math.abs(one.x - x) < 240 && Math.abs(one.y - y) < 220),
  )
  expect(isCovered).toBe(false)
  expect(positions.filter(({ x, y }) => Math.abs(x) > 480 || Math.abs(y) > 290)).toEqual([])
})
