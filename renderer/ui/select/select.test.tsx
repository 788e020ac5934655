/*
 * Tests the select fields through what a user sees and does: roles, accessible names, typed keys
 * and clicks. The tests share two mocks, which are cleared before each one, and a list of ten
 * people. The mocks don't feed a choice back, so a component with a controlled value keeps showing
 * the old one until a test renders it again.
 */
import { render, screen, waitFor, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, it, vi } from 'vitest'
import '@/core/texts/app-i18n'
import { Field } from '@/ui/fields/field'
import { MenuListItem } from '../menu/menu-list-item'
import { Dropdown } from './dropdown'
import { MultiSelectList } from './multi-select-list'
import { SearchableCombobox } from './searchable-combobox'
import { SearchableDropdownButton } from './searchable-dropdown-button'
import { StateProvinceCombobox } from './state-province-combobox'

const onSelect = vi.fn()
const onChange = vi.fn()
// Without this, calls from an earlier test would break the exact call counts below.
beforeEach(() => vi.clearAllMocks())

const rows = () => screen.getAllByRole('option').map(option => option.textContent)
/**
 * Exactly ten entries, the most that `Dropdown` shows without a search field. An eleventh would
 * break the first test.
 */
const people = ['Anna', 'Bob', 'Zoë', 'Dan', 'Eva', 'Finn', 'Gus', 'Hal', 'Ida', 'Jo'].map(name => ({
  value: name,
  content: name,
}))

it('is named by its label, and selects a value by keyboard', async () => {
  render(
    <Field.Root>
      <Field.Label>Extension</Field.Label>
      <Dropdown items={people} onSelect={onSelect} placeholder="Anyone" />
    </Field.Root>,
  )
  const field = screen.getByRole('combobox', { name: 'Extension' })
  expect(field.textContent).toBe('Anyone')
  const user = userEvent.setup()
  await user.tab()
  // Typing "zo" moves to Zoë although no search field is there.
  await user.keyboard('{Enter}zo{Enter}')
  // The second argument is the position in `items`: Anna 0, Bob 1, Zoë 2.
  expect(onSelect).toHaveBeenCalledExactlyOnceWith('Zoë', 2)
  expect(field.textContent).toBe('Zoë')
  await user.keyboard('{ArrowDown}')
  expect(screen.getByRole('option', { selected: true })).toBe(document.activeElement)
  expect(screen.queryByPlaceholderText('Select...')).toBeNull()
})

it('has a search field for more than ten items, which matches the text that they show', async () => {
  // Two more items make twelve, enough for the search field. One has a text key as its content and
  // the other an element, so the search must match what these show.
  const items = [
    ...people,
    { value: 'key', content: 'dateDropdown.today' },
    {
      value: 'cab',
      content: <MenuListItem primaryText="Cab" secondaryText="waits" />,
      selectedLabel: 'A cab',
    },
  ]
  // No item has the value "gone", so the placeholder appears.
  render(<Dropdown items={items} selectedValue="gone" onSelect={onSelect} placeholder="Anyone" />)
  const field = screen.getByRole('combobox', { name: 'Anyone' })
  expect(field.textContent).toBe('Anyone')
  const user = userEvent.setup()
  await user.click(field)
  const found: unknown[] = []
  for (const text of [' ', 'zoe', 'tod', 'xyz', 'AB']) {
    await user.clear(screen.getByPlaceholderText('Select...'))
    await user.keyboard(text)
    found.push(screen.queryAllByRole('option').length, screen.getByRole('status').textContent)
  }
  // Two entries per search, the number of rows and the status text. A blank finds all 12, "zoe"
  // finds Zoë despite the accent, "tod" finds the translated text of the key, "xyz" finds nothing,
  // and "AB" finds Cab whatever the case.
  expect(found).toEqual([12, '', 1, '', 1, '', 0, 'No results found', 1, ''])
  await user.keyboard('{Enter}')
  // The index is still the one in the full list, 11, though the search left a single row.
  expect(onSelect).toHaveBeenCalledExactlyOnceWith('cab', 11)
})

it('reports the search once the user pauses, and an empty one when the menu closes', async () => {
  const onSearchChanged = vi.fn()
  render(<SearchableDropdownButton items={people} {...{ onSelect, onSearchChanged }} />)
  // Without a `defaultItem`, the first loaded item is selected and reported before any click.
  expect(onSelect).toHaveBeenCalledExactlyOnceWith('Anna', 0)
  const user = userEvent.setup()
  await user.click(screen.getByRole('button', { name: 'Anna' }))
  await user.keyboard('ev ')
  await waitFor(() => expect(onSearchChanged).toHaveBeenCalled())
  // The items still belong to the previous search.
  await user.keyboard('a{Enter}')
  // Still just the automatic selection of Anna, so Enter has picked nothing.
  expect(onSelect).toHaveBeenCalledOnce()
  await user.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  expect(onSelect).toHaveBeenLastCalledWith('Bob', 1)
  // "ev " arrives trimmed. The later "a" is never reported, because the menu closes within the
  // delay and the empty search replaces it.
  expect(onSearchChanged.mock.calls).toEqual([['ev'], ['']])
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Bob' }))
})

const options = people.map(({ value }) => ({ id: value, label: value }))

it('shows all options until the user types, and the selected one again if the user picks none', async () => {
  render(<SearchableCombobox value="Bob" noneOptionLabel="No one" {...{ options, onChange }} />)
  const input = screen.getByRole<HTMLInputElement>('combobox')
  const user = userEvent.setup()
  await user.click(input)
  // Ten people and the row for no one. The text "Bob" in the field doesn't count as a search yet.
  expect(rows()).toHaveLength(11)
  await user.clear(input)
  await user.keyboard('an')
  // The row for no one stays, though it doesn't match "an".
  expect(rows()).toEqual(['No one', 'Anna', 'Dan'])
  await user.keyboard('{Escape}')
  expect([input.value, screen.queryByRole('listbox')]).toEqual(['Bob', null])

  await user.clear(input)
  await user.keyboard('nothing')
  expect(screen.getByRole('status').textContent).toBe('No matches')
  await user.keyboard('{Enter}')
  // Enter must not fall back to the row for no one when nothing matches. Only a click selects it.
  expect(onChange).not.toHaveBeenCalled()
  await user.click(screen.getByRole('option', { name: 'No one' }))
  expect(onChange).toHaveBeenCalledExactlyOnceWith('')
  // Arrow Down stays on the only result.
  await user.clear(input)
  await user.keyboard('anna{ArrowDown}{Enter}')
  expect(onChange).toHaveBeenLastCalledWith('Anna')
  // Selecting the selected option again is no change.
  onChange.mockClear()
  await user.click(screen.getByRole('combobox'))
  await user.click(screen.getByRole('option', { name: 'Bob' }))
  expect(onChange).not.toHaveBeenCalled()
})

it('shows the states and provinces in groups, and finds them by name or code', async () => {
  const createSelect = (variant: 'phoneNumber' | 'address', value = '') => (
    <StateProvinceCombobox allowEmpty onValueChange={onChange} {...{ variant, value }} />
  )
  const { rerender } = render(createSelect('phoneNumber'))
  const user = userEvent.setup()
  const input = screen.getByRole('combobox')
  input.focus()
  await user.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  expect(onChange).toHaveBeenLastCalledWith('AL')
  expect(screen.queryByRole('listbox')).toBeNull()

  // `value` is still empty after the choice of Alabama, so the typing starts in an empty field.
  await user.keyboard('puerto')
  expect(rows()).toEqual(['Puerto Rico'])
  await user.clear(input)
  // The label is "Quebec", so this also checks that accents in the typed text are ignored.
  await user.keyboard('québec{Enter}')
  expect(onChange).toHaveBeenLastCalledWith('QC')
  await user.keyboard('on')
  // Other names contain "on" too, such as Oregon, so the test doesn't compare the whole list.
  expect(rows()).toContain('Ontario')

  // Guam exists only in the `address` variant. The new variant changes the key of the inner
  // `Combobox`, which mounts it anew, so the field is looked up again.
  rerender(createSelect('address', 'GU'))
  await user.click(screen.getByRole('combobox'))
  const territories = screen.getByRole('group', { name: 'U.S. territories' })
  expect(within(territories).getByRole('option', { selected: true }).textContent).toBe('Guam')
  await user.click(screen.getByRole('button', { name: 'Clear' }))
  expect(onChange).toHaveBeenLastCalledWith('')
})

it('selects several options, and clears its filter when the options change', async () => {
  // The duplicate id checks that Bob counts once in the button and in the footer.
  const createSelect = (shown: typeof options) => (
    <MultiSelectList placeholder="No one" selectedIds={['Bob', 'Bob']} onToggle={onChange} options={shown} />
  )
  const { rerender } = render(createSelect(options))
  const user = userEvent.setup()
  const trigger = screen.getByRole('button', { name: '1 item selected', expanded: true })
  await user.click(screen.getByRole('option', { name: 'Bob', selected: true }))
  await user.click(screen.getByRole('combobox'))
  // The filter leaves Anna and Dan. Arrow Down moves from the first match to the second, so Enter
  // reports Dan.
  await user.keyboard('an{ArrowDown}{Enter}')
  expect(onChange.mock.calls).toEqual([['Bob'], ['Dan']])
  rerender(createSelect(options.slice(1)))
  // Without Anna nine options remain. Had the filter "an" survived, only Dan would be listed.
  expect(rows()).toHaveLength(9)
  expect(screen.getByText('1 of 9 selected')).toBeTruthy()
  await user.click(trigger)
  expect(screen.queryByRole('listbox')).toBeNull()
})
