/*
 * Tests `useRecordForm` through two small forms. `GroupForm` passes `onSaved` and so counts as
 * closing after a save, while `Settings` stays open and accepts typing during the request. Each
 * test decides how the mocked `save` answers, and rerendering with other props plays the part of
 * newer data from the service. The mocks are shared by the tests, so their calls add up until they
 * are cleared.
 */
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { FormField } from './form-field'
import { useRecordForm } from './record-form'
import { VantriInput } from './vantri-input'

const save = vi.fn<(values: object, changes: object) => Promise<unknown>>()
const onSaved = vi.fn()

function GroupForm({ name, color = 'blue' }: { name: string; color?: string }) {
  const form = useRecordForm({
    saved: { name, color },
    // A name of spaces only counts as missing. `undefined` marks a valid field.
    validate: values => ({ name: values.name.trim() ? undefined : 'A name is missing.' }),
    save,
    onSaved,
  })
  return (
    <form id={form.id} onSubmit={form.submit} noValidate>
      {form.generalError && <p role="alert">{form.generalError}</p>}
      <FormField label="Color">
        <VantriInput value={form.values.color} readOnly />
      </FormField>
      <FormField label="Name" error={form.getError('name')}>
        <VantriInput
          value={form.values.name}
          onChange={event => form.change({ name: event.currentTarget.value })}
        />
      </FormField>
      <button type="submit">Save</button>
      <button type="submit" value="again">
        Save and add another
      </button>
    </form>
  )
}
/**
 * Works for both forms, since the input is called "Name" in each.
 */
const field = () => screen.getByRole<HTMLInputElement>('textbox', { name: 'Name' })

it('shows errors after the first attempt to save, and focuses the first invalid field', async () => {
  render(<GroupForm name="" />)
  // The name is invalid from the start, but `getError` holds the message back until the user has
  // tried to save.
  expect(screen.queryByText('A name is missing.')).toBeNull()
  await userEvent.click(screen.getByRole('button', { name: 'Save' }))
  await screen.findByText('A name is missing.')
  // The focus moves in an animation frame after the submission, so it has to be awaited.
  await waitFor(() => expect(document.activeElement).toBe(field()))
  expect(save).not.toHaveBeenCalled()
  await userEvent.type(field(), 'Desk')
  expect(screen.queryByText('A name is missing.')).toBeNull()
})

it('keeps the typed text after an error response, and shows the error until the field is changed', async () => {
  // Each call prepares the answer to one submission, so it must come before the Enter that sends
  // the form.
  const mockErrorResponse = (data: object) =>
    save.mockRejectedValueOnce({ ok: false, status: 400, problem: 'CLIENT_ERROR', data })
  mockErrorResponse({ name: ['Taken'], detail: 'Not valid.' })
  const { rerender } = render(<GroupForm name="Desk" />)
  await userEvent.type(field(), ' 2{Enter}')
  await screen.findByText('Taken')
  // The general text "Not valid." is dropped because the message at the name field is visible.
  expect(screen.queryByRole('alert')).toBeNull()
  // The draft contains only the name, so a new color from outside doesn't reset the typed text.
  rerender(<GroupForm name="Desk" color="green" />)
  expect(field().value).toBe('Desk 2')

  mockErrorResponse({ detail: 'Not valid.', pbx: ['There is no such PBX.'] })
  await userEvent.type(field(), '3{Enter}')
  // No field shows the error for `pbx`, so its message is appended to the general one.
  expect((await screen.findByRole('alert')).textContent).toBe('Not valid. There is no such PBX.')
  expect(screen.queryByText('Taken')).toBeNull()

  // The form has the color among its values, but shows no error for it.
  mockErrorResponse({ color: ['Only staff can select it.'] })
  await userEvent.type(field(), '{Enter}')
  expect(await screen.findByText('Only staff can select it.')).toBe(screen.getByRole('alert'))

  // A failed response with status 0 and no messages counts as an outage, for which the form has
  // its own text.
  save.mockRejectedValueOnce({ ok: false, status: 0, problem: 'TIMEOUT_ERROR', data: null })
  await userEvent.type(field(), '{Enter}')
  expect((await screen.findByRole('alert')).textContent).toBe('Something went wrong. Please try again.')
  expect(field().value).toBe('Desk 23')
})

it('does not call `onSaved` if the form was unmounted before the response', async () => {
  let respond = () => {}
  // The promise calls this function at once, so `respond` already resolves the request when the
  // form is sent.
  save.mockReturnValue(new Promise<void>(resolve => (respond = resolve)))
  onSaved.mockClear()
  const { unmount } = render(<GroupForm name="Desk" />)
  await userEvent.type(field(), ' 2{Enter}')
  unmount()
  // Waits until the code after `save` has run. Otherwise, the check below would pass before
  // `onSaved` could be called at all.
  await act(async () => respond())
  expect(onSaved).not.toHaveBeenCalled()
})

it('saves once, and ignores typing in the meantime', async () => {
  let respond = () => {}
  save.mockClear()
  save.mockReturnValue(new Promise<void>(resolve => (respond = resolve)))
  render(<GroupForm name="Desk" />)
  // The second Enter is ignored because a request is pending. The "3" is ignored because the form
  // closes after this save and the text would be lost.
  await userEvent.type(field(), ' 2{Enter}{Enter}3')
  respond()
  await waitFor(() => expect(onSaved).toHaveBeenCalledOnce())
  // Enter counts as the first submit button, which has no value, hence the empty string.
  expect(save.mock.calls).toEqual([[{ name: 'Desk 2', color: 'blue' }, { name: 'Desk 2' }, '', []]])
  // During the closing animation, the form still shows the saved text, although `saved` has not changed.
  expect(field().value).toBe('Desk 2')
})

it('passes the value of the pressed button to `save`, also without changes', async () => {
  save.mockClear()
  save.mockResolvedValue(undefined)
  render(<GroupForm name="Desk" />)
  await userEvent.click(screen.getByRole('button', { name: 'Save and add another' }))
  // Empty changes don't prevent the call, so a caller can still react to the button.
  expect(save.mock.calls).toEqual([[{ name: 'Desk', color: 'blue' }, {}, 'again', []]])
})

/** A form without `onSaved`, which stays open after a save. */
function Settings({ name }: { name: string }) {
  const form = useRecordForm({ saved: { name }, save })
  return (
    <form onSubmit={form.submit}>
      <VantriInput
        aria-label="Name"
        value={form.values.name}
        onChange={event => form.change({ name: event.currentTarget.value })}
      />
      {form.hasChanges && 'Unsaved'}
    </form>
  )
}

it('keeps text that is typed during a save as an unsaved change if the form stays open', async () => {
  let respond = () => {}
  save.mockClear()
  save.mockReturnValue(new Promise<void>(resolve => (respond = resolve)))
  const { rerender } = render(<Settings name="Desk" />)
  // The "3" arrives while "Desk 2" is being saved. This form stays open, so it accepts the text.
  await userEvent.type(field(), ' 2{Enter}3')
  // The record is updated before the response, as `save` may only resolve once `saved` contains
  // the new data.
  rerender(<Settings name="Desk 2" />)
  await act(async () => respond())
  // Only changes equal to the sent "Desk 2" are discarded, so "Desk 23" remains.
  expect(field().value).toBe('Desk 23')
  expect(screen.queryByText('Unsaved')).not.toBeNull()

  save.mockReturnValue(new Promise<void>(resolve => (respond = resolve)))
  // Sends "Desk 23" and then goes back to "Desk 2", which still equals the stored record at that
  // moment. The draft must keep it nevertheless, or the field would jump to "Desk 23" after the
  // save.
  await userEvent.type(field(), '{Enter}{Backspace}')
  rerender(<Settings name="Desk 23" />)
  await act(async () => respond())
  expect(field().value).toBe('Desk 2')
  expect(save).toHaveBeenCalledTimes(2)
})

it('shows the change of a colleague in a field whose old text was typed again', async () => {
  const { rerender } = render(<Settings name="Desk" />)
  // Typing the stored text "Desk" again removes the change from the draft. If it stayed there, it
  // would differ from "Front desk" after the rerender and hide the colleague's change.
  await userEvent.type(field(), ' 2{Backspace}{Backspace}')
  rerender(<Settings name="Front desk" />)
  expect(field().value).toBe('Front desk')
  expect(screen.queryByText('Unsaved')).toBeNull()
})
