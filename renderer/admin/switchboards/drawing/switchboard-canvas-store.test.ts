/*
 * Runs the canvas store without React: each test starts with an empty flow, changes it through the
 * store's methods and checks the resulting `flow` and `overview`. No node is ever measured here,
 * so the store's usual size of 240 × 220 applies.
 */
import { expect, it } from 'vitest'
import { SwitchboardCanvasStore } from './switchboard-canvas-store'

const HERE = { x: 0, y: 0 }

it('moves either end of a connection, except to an output that leads to another node', () => {
  const drawing = new SwitchboardCanvasStore({ nodes: [], edges: [] })
  const [first, second, end] = (['wait', 'wait', 'hang_up'] as const).map(type => drawing.add(type, HERE))
  if (!first || !second || !end) throw new Error('A node is missing.')
  const lead = (source: string, target: string) => ({ source, target, sourceHandle: null })
  drawing.connect(lead(first, end))
  drawing.connect(lead(first, second))
  // The second connection from the same output replaced the first one.
  expect(drawing.overview.findEdge(first, null)?.target).toBe(second)

  const moved = drawing.overview.findEdge(first, null)
  expect(drawing.connect(lead(second, end), moved)).toBeUndefined()
  // A single edge remains, so the connection was moved and not copied.
  expect(drawing.flow.edges).toEqual([expect.objectContaining(lead(second, end))])
  drawing.connect(lead(first, end))
  // The output of `second` is already in use, so another connection can't be moved to it.
  expect(drawing.connect(lead(second, end), drawing.overview.findEdge(first, null))).toMatchObject({
    reason: 'taken',
  })
})

it('numbers the nodes that share their name, and no others', () => {
  const drawing = new SwitchboardCanvasStore({ nodes: [], edges: [] })
  const ids = (['queue', 'wait', 'queue'] as const).map(type => drawing.add(type, HERE))
  const readNumbers = () => ids.map(id => drawing.overview.findNumber(id))
  expect(readNumbers()).toEqual([1, undefined, 2])
  drawing.remove(ids[0] ?? '')
  // The removed node has no number, and the remaining queue is now the only one of its type.
  expect(readNumbers()).toEqual([undefined, undefined, undefined])
})

it('places a new node beside the others, where the user sees it', () => {
  const drawing = new SwitchboardCanvasStore({ nodes: [], edges: [] })
  const area = { x: 0, y: 0, width: 1200, height: 800 }
  const wanted = { x: 450, y: -100 }
  // All eight ask for the same place, so each after the first has to move aside.
  for (let count = 0; count < 8; count++) drawing.add('wait', wanted, area)
  const places = drawing.flow.nodes.map(({ position }) => position)
  expect(places[0]).toEqual(wanted)
  const isCovered = places.some((one, index) =>
    places.slice(index + 1).some(({ x, y }) => Math.abs(one.x - x) < 240 && Math.abs(one.y - y) < 220),
  )
  expect(isCovered).toBe(false)
  // The limits keep whole nodes inside the area: (1200 − 240) / 2 = 480 and (800 − 220) / 2 = 290.
  expect(places.filter(({ x, y }) => Math.abs(x) > 480 || Math.abs(y) > 290)).toEqual([])
})
