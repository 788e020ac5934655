/*
 * Checks the accessible name, the reported text, the error state and the Enter handling of the
 * text inputs. `Input` takes its label and error from props, whereas `VantriInput` is expected to
 * get both from the `Field.Root` around it.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import '@/core/texts/app-i18n'
import { Field } from './field'
import { Input } from './input'
import { VantriInput } from './vantri-input'

// A label wins over `aria-label`, also when it is visually hidden and the caller sets the id.
// `aria-label` counts only in the last row, which has no label.
it.each([
  [{ label: 'User name', 'aria-label': 'other' }, 'User name'],
  [{ label: 'User name', hideLabel: true, id: 'user' }, 'User name'],
  [{ 'aria-label': 'other' }, 'other'],
])('with the props %o has the accessible name %s', (properties, name) => {
  render(<Input {...properties} placeholder="email" />)
  expect(screen.getByRole('textbox', { name })).toBe(screen.getByPlaceholderText('email'))
})

it('reports typed text, and marks an invalid value', async () => {
  const onChange = vi.fn()
  render(<Input aria-label="Name" value="Ann" error aria-describedby="why" onChange={onChange} suffix="!" />)
  const input = screen.getByRole('textbox')
  expect([input.getAttribute('aria-invalid'), input.getAttribute('aria-describedby')]).toEqual([
    'true',
    'why',
  ])
  // The value prop stays "Ann", so one typed letter at its end is reported as the whole new text,
  // "Anna".
  await userEvent.type(input, 'a')
  expect(onChange).toHaveBeenCalledExactlyOnceWith('Anna')
})

it('has the label and the error text of the field that contains it', () => {
  render(
    <Field.Root invalid required>
      <Field.Label>Name</Field.Label>
      <VantriInput />
      <Field.ErrorText>Too long</Field.ErrorText>
    </Field.Root>,
  )
  // The pattern matches only the start of the name, so more text may follow the label of a
  // required field.
  const input = screen.getByRole('textbox', { name: /^Name/ })
  expect(input.getAttribute('aria-invalid')).toBe('true')
  expect(input.getAttribute('aria-errormessage')).toBe(screen.getByText('Too long').id)
})

// An Enter that completes a syllable belongs to the text input, so `onEnter` must not run for it.
it.each([
  ['a key press', {}, 1],
  ['the end of a Korean syllable', { isComposing: true }, 0],
  ['the end of a Korean syllable in Safari', { keyCode: 229 }, 0],
])('handles Enter as %s', (_case, event, times) => {
  const onEnter = vi.fn()
  render(<Input aria-label="Name" onEnter={onEnter} />)
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter', ...event })
  expect(onEnter).toHaveBeenCalledTimes(times)
})
