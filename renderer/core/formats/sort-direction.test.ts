import type { AriaAttributes } from 'react'
import { expect, it } from 'vitest'
import { SortDirection } from './sort-direction'

it('has the values of `aria-sort`', () => {
  const told: AriaAttributes['aria-sort'][] = Object.values(SortDirection)
  expect(told).toEqual(['ascending', 'descending'])
})
