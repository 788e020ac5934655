/*
 * Checks the two text fields as a user or a screen reader meets them: what names them, what they
 * report when the text is wrong, and what typing and Enter set off. `Input` gets its name and
 * error state from its own properties, `VantriInput` from the `Field` around it.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import '@/core/texts/app-i18n'
import { Field } from '../form/field'
import { Input } from './input'
import { VantriInput } from './vantri-input'

it.each([
  [{ label: 'User name', 'aria-label': 'other' }, 'User name'],
  [{ label: 'User name', hideLabel: true, id: 'user' }, 'User name'],
  [{ 'aria-label': 'other' }, 'other'],
])('with %o is named %s', (properties, name) => {
  // The placeholder finds the input without its name, so the name can be checked against it. A
  // label wins over `aria-label`, even when it is hidden.
  render(<Input {...properties} placeholder="email" />)
  expect(screen.getByRole('textbox', { name })).toBe(screen.getByPlaceholderText('email'))
})

it('hands on the text and says when it is wrong', async () => {
  const onChange = vi.fn()
  render(<Input aria-label="Name" value="Ann" error aria-describedby="why" onChange={onChange} suffix="!" />)
  const input = screen.getByRole('textbox')
  expect([input.getAttribute('aria-invalid'), input.getAttribute('aria-describedby')]).toEqual([
    'true',
    'why',
  ])
  // The value stays "Ann" as nothing updates it, so one typed letter reports "Anna" once.
  await userEvent.type(input, 'a')
  expect(onChange).toHaveBeenCalledExactlyOnceWith('Anna')
})

it('belongs to the field around it', () => {
  render(
    <Field.Root invalid required>
      <Field.Label>Name</Field.Label>
      <VantriInput />
      <Field.ErrorText>Too long</Field.ErrorText>
    </Field.Root>,
  )
  const input = screen.getByRole('textbox', { name: /^Name/ })
  expect(input.getAttribute('aria-invalid')).toBe('true')
  expect(input.getAttribute('aria-errormessage')).toBe(screen.getByText('Too long').id)
})

// The last column is how often `onEnter` is called.
it.each([
  ['a key of its own', {}, 1],
  ['the end of a Korean syllable', { isComposing: true }, 0],
  ['the same in Safari', { keyCode: 229 }, 0],
])('handles Enter as %s', (_case, event, times) => {
  const onEnter = vi.fn()
  render(<Input aria-label="Name" onEnter={onEnter} />)
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter', ...event })
  expect(onEnter).toHaveBeenCalledTimes(times)
})
