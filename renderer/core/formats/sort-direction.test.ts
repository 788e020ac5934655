/*
 * Checks the sort values twice: the annotation for the type checker, the expectation at run time.
 */
import type { AriaAttributes } from 'react'
import { expect, it } from 'vitest'
import { SortDirection } from './sort-direction'

it('has the values of `aria-sort`', () => {
  const values: AriaAttributes['aria-sort'][] = Object.values(SortDirection)
  expect(values).toEqual(['ascending', 'descending'])
})
