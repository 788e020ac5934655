/*
 * Tests the button and its dialog together, through what the user sees and what the page receives.
 * `open` renders the button, opens the dialog and returns the first chip along with helpers that
 * render the page again or read the applied selections. The cases cover Enter, changes of the
 * page's data while the dialog is open, clearing, and the name of the icon button.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { FilterButton } from './filter-button'
import { type FilterSection, listSelectedFilterItems } from './filter-sections'

/**
 * Both rows offer the same two titles, so the id includes the row title to stay unique, as in
 * `Longer Than1 minute`.
 */
const SECTIONS: FilterSection[] = [
  {
    id: 'duration',
    rule: 'duration',
    title: 'Duration',
    rows: ['Longer Than', 'Shorter Than'].map(title => ({
      title,
      items: ['1 minute', '5 minutes'].map(item => ({ id: title + item, title: item, isSelected: false })),
    })),
  },
]

async function open() {
  const onApply = vi.fn<(sections: readonly FilterSection[]) => void>()
  const onClose = vi.fn()
  // Each call clones the sections, so a new render passes equal content in new objects. A dialog
  // that compared them by identity would lose the selection.
  const createButton = (more: FilterSection[] = []) => (
    <FilterButton
      filterData={structuredClone([...SECTIONS, ...more])}
      activeFiltersCount={2}
      onFilterChangesApplied={onApply}
      onFilterModalClosed={onClose}
    />
  )
  const { rerender } = render(createButton())
  await userEvent.click(screen.getByRole('button', { name: /^Filters/ }))
  const dialog = await screen.findByRole('dialog', { name: 'Filters' })
  // Two chips are called `1 minute`, and the first belongs to `Longer Than`.
  const [longer] = within(dialog).getAllByRole('button', { name: '1 minute' })
  if (!longer) throw new Error('no chip')
  return {
    chip: longer,
    dialog: within(dialog),
    onClose,
    rerenderButton: (more?: FilterSection[]) => rerender(createButton(more)),
    // Holds one number for each time the filters were applied, the count of selected items. An
    // empty list means that nothing was applied.
    applied: () => onApply.mock.calls.map(([sections]) => listSelectedFilterItems(sections).length),
  }
}

const isPressed = (chip: HTMLElement) => chip.getAttribute('aria-pressed') === 'true'

it('applies the filters on Enter after a click, but not on Enter on an item with keyboard focus', async () => {
  const { chip, applied, onClose } = await open()
  // Focus without a click stands for keyboard use, where Enter must toggle the chip.
  chip.focus()
  await userEvent.keyboard('{Enter}')
  expect([isPressed(chip), applied()]).toEqual([true, []])
  // Enter has selected the chip, so these clicks turn it off and on again. One item is then
  // selected, and Enter applies because the chip was clicked last.
  await userEvent.click(chip)
  await userEvent.click(chip)
  await userEvent.keyboard('{Enter}')
  expect([applied(), onClose.mock.calls.length]).toEqual([[1], 1])
})

it('keeps the selection when the page renders again, and discards it when the dialog closes', async () => {
  const { chip, dialog, rerenderButton, applied, onClose } = await open()
  await userEvent.click(chip)
  rerenderButton()
  expect(isPressed(chip)).toBe(true)
  // A section that loads late changes the content, so the selection has to be carried over to the
  // new sections.
  rerenderButton([
    { id: 'user', title: 'User', rows: [{ items: [{ id: 'u=2', title: 'Sita Rai', isSelected: false }] }] },
  ])
  expect(dialog.getByRole('button', { name: 'Sita Rai' })).toBeDefined()
  expect(isPressed(chip)).toBe(true)
  await userEvent.click(dialog.getByRole('button', { name: 'Close' }))
  expect([applied(), onClose.mock.calls.length]).toEqual([[], 1])
  // Opening again starts from the page's filters, in which nothing is selected.
  await userEvent.click(screen.getByRole('button', { name: /^Filters/ }))
  expect(screen.queryByRole('button', { pressed: true })).toBeNull()
})

it('clears a section, and enables the items that the selection had disabled', async () => {
  const { chip, dialog } = await open()
  await userEvent.click(chip)
  // Selecting `1 minute` as the lower bound disables the same duration in the `Shorter Than` row.
  expect(dialog.getAllByRole('button', { name: '1 minute' })[1]).toHaveProperty('ariaDisabled', 'true')
  await userEvent.click(dialog.getByRole('button', { name: 'Clear Duration' }))
  expect(
    dialog.getAllByRole('button', { name: '1 minute' }).map(button => button.matches('[aria-disabled]')),
  ).toEqual([false, false])
  expect(isPressed(chip)).toBe(false)
})

it.each([
  [0, 'Filters'],
  [1, 'Filters (1 filter applied)'],
  [3, 'Filters (3 filters applied)'],
])('names the icon button with %d applied filters "%s"', (count, name) => {
  render(<FilterButton useQuickActionButton activeFiltersCount={count} onFilterChangesApplied={vi.fn()} />)
  expect(screen.getByRole('button', { name })).toBeTruthy()
})
