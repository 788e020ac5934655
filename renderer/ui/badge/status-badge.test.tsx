/*
 * Checks the order in which a badge finds its label and color: the config, then the fallback, then
 * the status itself in gray.
 */
import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { StatusBadge } from './status-badge'

// Plain objects inherit a member named toString, so that status must not count as configured.
it.each([
  ['online', undefined, 'Online', 'green'],
  ['parked', undefined, 'parked', 'gray'],
  ['parked', { label: 'Other', colorPalette: 'orange' } as const, 'Other', 'orange'],
  ['', undefined, 'Unknown', 'gray'],
  ['toString', undefined, 'toString', 'gray'],
])('shows the status "%s" with the fallback %o as %s in %s', (status, fallback, label, palette) => {
  const config = { online: { label: 'Online', colorPalette: 'green' } } as const
  render(<StatusBadge status={status} config={config} {...(fallback && { fallback })} />)
  expect(screen.getByText(label).dataset.colorPalette).toBe(palette)
})
