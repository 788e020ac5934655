import { expect, it } from 'vitest'
import { SwitchboardDrawing } from './switchboard-drawing'

const HERE = { x: 0, y: 0 }

it('moves either end of a connection, but onto no output that leads somewhere else', () => {
  const drawing = new SwitchboardDrawing({ nodes: [], edges: [] })
  const [first, second, end] = (['wait', 'wait', 'hang_up'] as const).map(type => drawing.add(type, HERE).id)
  if (!first || !second || !end) throw new Error('A node is missing.')
  const lead = (source: string, target: string) => ({ source, target, sourceHandle: null })
  drawing.connect(lead(first, end))
  drawing.connect(lead(first, second))
  expect(drawing.overview.findEdge(first, null)?.target).toBe(second)

  const moved = drawing.overview.findEdge(first, null)
  expect(drawing.connect(lead(second, end), moved)).toBeUndefined()
  expect(drawing.flow.edges).toEqual([expect.objectContaining(lead(second, end))])
  drawing.connect(lead(first, end))
  expect(drawing.connect(lead(second, end), drawing.overview.findEdge(first, null))).toMatchObject({
    reason: 'taken',
  })
})

it('numbers the nodes that share their name, and no others', () => {
  const drawing = new SwitchboardDrawing({ nodes: [], edges: [] })
  const ids = (['queue', 'wait', 'queue'] as const).map(type => drawing.add(type, HERE).id)
  const readNumbers = () => ids.map(id => drawing.overview.findNumber(id))
  expect(readNumbers()).toEqual([1, undefined, 2])
  drawing.remove(ids[0] ?? '')
  expect(readNumbers()).toEqual([undefined, undefined, undefined])
})
