/*
 * Checks that a numeric extension is searched as text: the term 10 marks part of 101 without
 * changing what is shown.
 */
import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { ExtensionBadge, ExtensionBadgeVariant } from './extension-badge'

it('highlights the search term in the number', () => {
  const { container } = render(
    <ExtensionBadge extension={101} searchTerm="10" variant={ExtensionBadgeVariant.LightGray} />,
  )
  expect([container.textContent, screen.getByText('10').tagName]).toEqual(['101', 'MARK'])
})
