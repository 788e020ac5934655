import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it, vi } from 'vitest'
import { setApiEnvironment } from '@/core/platform/environment'
import { SearchInput } from './search-input'
import { getFormattedInput, getTypedNumber, isPhoneLikeInput, SearchValue } from './search-value'

const field = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'Search calls' })

function ControlledSearchInput({ onChange }: { onChange: (value: SearchValue) => void }) {
  const [{ label }, setValue] = useState<SearchValue>(SearchValue.empty)
  return (
    <SearchInput
      inputLabel="Search calls"
      value={label}
      onChange={value => {
        setValue(value)
        onChange(value)
      }}
    />
  )
}

it.each([
  ['(555) 123-4567', true],
  ['+*#1 .2', true],
  ['', false],
  ['*#', false],
  ['Ann 2', false],
  ['김민준 2', false],
  ['सीता २ 2', false],
  ['రాముడు 2', false],
])('classifies %o as a phone number: %s', (text, expected) => {
  expect(isPhoneLikeInput(text)).toBe(expected)
})

it('searches for a name without the spaces around it', () => {
  expect(getFormattedInput(' 김민준 2 ')).toEqual({ clean: '김민준 2', formatted: ' 김민준 2 ' })
})

it('finds a British number in every format', () => {
  setApiEnvironment('production_uk')
  const searches = ['020 7946 0958', '+44 20 7946 0958', '0207'].map(text => getFormattedInput(text).clean)
  expect(searches).toEqual(['2079460958', '2079460958', '0207'])
})

it('distinguishes numbers to call from names with digits', () => {
  const texts = ['1003', '*67 2025550143', 'Dr. Lee 202-555-0143', '1-800-555-CARE', 'Room 12', '7 Eleven']
  expect(texts.map(getTypedNumber)).toEqual(['1003', '*672025550143', '2025550143', '8005552273', '', ''])
})

it.each([
  ['the field', (onChange: () => void) => <SearchInput inputLabel="Search calls" onChange={onChange} />],
  ['the page', (onChange: () => void) => <ControlledSearchInput onChange={onChange} />],
])(
  'formats a phone number while the user types or changes its middle, if %s stores the text',
  async (_case, createField) => {
    const onChange = vi.fn()
    render(createField(onChange))
    await userEvent.type(field(), '5551234567')
    expect(field().value).toBe('(555) 123-4567')
    expect(onChange).toHaveBeenLastCalledWith({ value: '5551234567', label: '(555) 123-4567' })

    field().setSelectionRange(3, 3)
    await userEvent.keyboard('{Backspace}9')
    expect(field().value).toBe('(595) 123-4567')
  },
)

it.each([
  ['7 Eleven', '7 Eleven'],
  ['1800 Dentists', '1800 Dentists'],
  ['555 123', '555123'],
])('leaves %o in the field as typed, and searches for %o', async (typed, value) => {
  const onChange = vi.fn()
  render(<SearchInput inputLabel="Search calls" onChange={onChange} />)
  await userEvent.type(field(), typed)
  expect(onChange).toHaveBeenLastCalledWith({ value, label: typed })
})

it('clears the field, reports it and keeps the focus', async () => {
  const onChange = vi.fn()
  const onClear = vi.fn()
  render(<SearchInput inputLabel="Search calls" onChange={onChange} onClear={onClear} />)
  expect(screen.queryByRole('button')).toBeNull()
  await userEvent.type(field(), 'ann')
  await userEvent.click(screen.getByRole('button', { name: 'Clear search' }))
  expect([field().value, document.activeElement]).toEqual(['', field()])
  expect(onChange).toHaveBeenLastCalledWith(SearchValue.empty)
  expect(onClear).toHaveBeenCalledOnce()
  expect(screen.queryByRole('button')).toBeNull()
})

it('keeps showing its value if the page does not store the typed text', async () => {
  render(<SearchInput inputLabel="Search calls" value="ann" />)
  await userEvent.type(field(), 'a')
  expect(field().value).toBe('ann')
})

it.each([
  ['shows a search with a shareKey in the next field', { shareKey: 'calls' }, 'ann'],
  ['clears a search without a shareKey', {}, ''],
])('%s', async (_case, properties, expected) => {
  const { rerender } = render(<SearchInput key="list" inputLabel="Search calls" {...properties} />)
  await userEvent.type(field(), 'ann')
  rerender(<SearchInput key="table" inputLabel="Search calls" {...properties} />)
  expect(field().value).toBe(expected)
})
