import type { AriaAttributes } from 'react'
import { expect, it } from 'vitest'
import { SortDirection } from './sort-direction'

it('can be told to a screen reader as it stands', () => {
  const told: AriaAttributes['aria-sort'][] = Object.values(SortDirection)
  expect(told).toEqual(['ascending', 'descending'])
})
