/*
 * Checks that initials come from the trimmed first name and the last word of the family name, and
 * keep their combining marks.
 */
import { render } from '@testing-library/react'
import { expect, it } from 'vitest'
import { InitialsAvatar } from './initials-avatar'

it.each([
  [' maria ', 'van der berg', 'MB'],
  // The accent is a separate character.
  ['e\u0301lodie', '', 'E\u0301'],
  ['नीरज', 'थापा', 'नीथा'],
  ['', '', ''],
])('shows %j %j as %j', (firstName, lastName, initials) => {
  const { container } = render(<InitialsAvatar {...{ firstName, lastName }} />)
  expect(container.textContent).toBe(initials)
})
