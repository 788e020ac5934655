import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { MultiSelectFilter } from './multi-select-filter'

const onChange = vi.fn()
const options = Array.from({ length: 60 }, (_, index) => ({ value: `v${index}`, label: `Clinic ${index}` }))

beforeEach(() => vi.useFakeTimers({ shouldAdvanceTime: true }))
afterEach(() => {
  vi.useRealTimers()
  onChange.mockClear()
})

function Filter({ first = [] }: { first?: string[] }) {
  const [selected, setSelected] = useState(first)
  return (
    <MultiSelectFilter
      label="Number"
      placeholder="All Numbers"
      options={options}
      selected={selected}
      formatSummary={count => `${count} numbers selected`}
      onChange={next => {
        onChange(next)
        setSelected(next)
      }}
    />
  )
}

const setUp = () => userEvent.setup({ advanceTimers: vi.advanceTimersByTime })
const field = (name: string) => screen.getByRole('button', { name })
const advance = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds))

it('reports several choices at once, and moves selected options up only when reopened', async () => {
  const user = setUp()
  render(<Filter />)
  await user.click(field('Number All Numbers'))
  const rows = () => screen.getAllByRole('option').map(({ textContent }) => textContent)
  const before = rows()
  for (const name of ['Clinic 3', 'Clinic 5', 'Clinic 4']) {
    await user.click(screen.getByRole('option', { name }))
  }
  expect(onChange).not.toHaveBeenCalled()
  await advance(800)
  expect(onChange).toHaveBeenCalledExactlyOnceWith(['v3', 'v5', 'v4'])
  expect(rows()).toEqual(before)
  await user.keyboard('{Escape}')
  await user.click(field('Number 3 selected'))
  expect(rows().slice(0, 4)).toEqual(['Clinic 3', 'Clinic 4', 'Clinic 5', 'Clinic 0'])
})

it('accepts 50 options, and shows that this is the limit', async () => {
  const user = setUp()
  render(<Filter first={options.slice(0, 49).map(({ value }) => value)} />)
  await user.click(field('Number 49 selected'))
  await user.keyboard('clinic 5')
  for (const name of ['Clinic 50', 'Clinic 51']) await user.click(screen.getByRole('option', { name }))
  expect(screen.getByText('(max 50)')).toBeDefined()
  expect(screen.getByRole('option', { name: 'Clinic 51' }).getAttribute('aria-disabled')).toBe('true')
  await advance(800)
  expect(onChange.mock.calls[0]?.[0]).toHaveLength(50)
})

it('clears all options at once where there is no room for a chip for each', async () => {
  const user = setUp()
  vi.stubGlobal('innerWidth', 800)
  render(<Filter first={['v1', 'v2', 'v3']} />)
  await user.click(screen.getByRole('button', { name: 'Clear all filters' }))
  expect(document.activeElement).toBe(field('Number All Numbers'))
  await advance(800)
  expect(onChange).toHaveBeenCalledExactlyOnceWith([])
})
