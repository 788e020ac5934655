import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeAll, expect, it } from 'vitest'
import { IconsPage } from './icons-page'
import { loadSvgAssetEntries, parseAssetPath } from './svg-assets'

// Loads the images in advance, so that the page shows them at once.
beforeAll(async () => {
  await loadSvgAssetEntries()
})

it('finds icons and images by a part of their name', async () => {
  render(<IconsPage />)
  const search = screen.getByRole('textbox', { name: 'Search icons' })
  const headings = () => screen.queryAllByRole('heading', { level: 2 }).map(({ textContent }) => textContent)
  await screen.findByText('flag-us')
  expect(headings()).toEqual(['Lucide Icons (76)', 'SVG Assets (15)'])
  for (const [text, found] of [
    ['  ', ['Lucide Icons (76)', 'SVG Assets (15)']],
    ['pbs', ['SVG Assets (5)']],
    ['Phone', ['Lucide Icons (4)']],
    // The search field treats digits and dots as a phone number.
    ['1.25', []],
    ['pbs-1.25', ['SVG Assets (1)']],
  ] as const) {
    fireEvent.change(search, { target: { value: text } })
    expect(headings(), text).toEqual(found)
  }
  expect(screen.getByText('/icons')).toBeTruthy()
})

it('switches between light and dark', async () => {
  render(<IconsPage />)
  await userEvent.click(screen.getByRole('button', { name: 'Dark Mode' }))
  await userEvent.click(screen.getByRole('button', { name: 'Light Mode' }))
  expect(screen.getByRole('button', { name: 'Dark Mode' })).toBeTruthy()
})

it.each([
  ['../assets/svgs/flag-us.svg', { name: 'flag-us', folder: 'svgs' }],
  ['icon-pbs-1.0x.tsx', { name: 'icon-pbs-1.0x', folder: '' }],
  ['', { name: '', folder: '' }],
])('parses the path %o', (path, parts) => {
  expect(parseAssetPath(path)).toEqual(parts)
})
