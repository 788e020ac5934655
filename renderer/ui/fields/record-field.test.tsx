/*
 * Tests a select field for records inside a real `useRecordForm`. The stored selection is id 2,
 * while the list often contains only id 1, so the selected record seems to be deleted. Rerendering
 * with other query states shows when the field may say so, and pressing Save shows what the form
 * passes to `save`.
 */
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, it, vi } from 'vitest'
import { LOADED_QUERY_STATE } from './deleted-option'
import { RecordSelectField } from './record-field'
import { useRecordForm } from './record-form'

const JAZZ = { id: 1, label: 'Jazz' }
const save = vi.fn(async (..._arguments: unknown[]) => undefined)
/**
 * The result of a new request is always an error, so the list in these tests changes only through
 * `rerender`.
 */
const refetch = vi.fn(async () => ({ isError: true }))

interface RoomFormProps {
  list: {
    data: (typeof JAZZ)[] | undefined
    error?: unknown
    errorUpdateCount?: number
    isFetchedAfterMount?: boolean
  }
  required?: boolean
}

/**
 * `list` is spread last, so that each test states only how its query differs from a loaded one.
 */
function RoomForm({ list, required = false }: RoomFormProps) {
  const form = useRecordForm({ saved: { name: 'Room', music: 2 as number | null }, save })
  return (
    <form id={form.id} onSubmit={form.submit} noValidate>
      <RecordSelectField
        form={form}
        name="music"
        label="Music"
        options={{ ...LOADED_QUERY_STATE, refetch, ...list }}
        required={required}
      />
      <button type="submit">Save</button>
    </form>
  )
}
/**
 * Matches the part that the messages for optional and required fields have in common, and returns
 * `undefined` if neither is shown.
 */
const getDeletedError = () => screen.queryByText(/no longer exists/)?.textContent
const press = () => userEvent.click(screen.getByRole('button', { name: 'Save' }))

it('says that a record no longer exists once a current list has loaded without it', () => {
  const { rerender } = render(<RoomForm list={{ data: undefined }} />)
  expect(getDeletedError()).toBeUndefined()
  // A list next to an error may be out of date, so the absence of id 2 proves nothing yet.
  rerender(<RoomForm list={{ data: [JAZZ], error: new Error('The service is away.') }} />)
  expect(getDeletedError()).toBeUndefined()
  expect(refetch).not.toHaveBeenCalled()
  // This list was not fetched since the field was mounted. The field requests a current one before
  // it calls the record deleted.
  rerender(<RoomForm list={{ data: [JAZZ], isFetchedAfterMount: false }} />)
  expect(getDeletedError()).toBeUndefined()
  expect(refetch).toHaveBeenCalledOnce()
  rerender(<RoomForm list={{ data: [JAZZ] }} />)
  expect(getDeletedError()).toBe('The selected item no longer exists.')
  rerender(<RoomForm list={{ data: [JAZZ, { id: 2, label: 'Waves' }] }} />)
  expect(getDeletedError()).toBeUndefined()
})

it('passes to `save` which fields contain a deleted record, and does not save if the record is required', async () => {
  const { rerender } = render(<RoomForm list={{ data: [JAZZ] }} />)
  await press()
  // The user changed nothing, so the changes are empty, and `music` is named separately as a field
  // that contains a deleted record.
  await waitFor(() => expect(save).toHaveBeenCalledWith(expect.anything(), {}, '', ['music']))
  // Without this, the call above would break the check that a required field prevents saving.
  save.mockClear()

  rerender(<RoomForm list={{ data: [JAZZ] }} required />)
  await press()
  expect(getDeletedError()).toBe('The selected item no longer exists. Choose another one.')
  expect(save).not.toHaveBeenCalled()
  await userEvent.click(screen.getByRole('combobox', { name: /Music/ }))
  await userEvent.click(await screen.findByRole('option', { name: 'Jazz' }))
  await press()
  // The deletion was reported for id 2. After the choice of id 1 the report no longer applies, so
  // the form is complete and the last argument is empty.
  await waitFor(() => expect(save).toHaveBeenCalledWith(expect.anything(), { music: 1 }, '', []))
})

it('offers to load a failed list again, and keeps the field while the list loads', async () => {
  const { rerender } = render(<RoomForm list={{ data: undefined }} />)
  const field = screen.getByRole('combobox', { name: 'Music' })
  rerender(<RoomForm list={{ data: [{ id: 2, label: 'Waves' }] }} />)
  // The same element must remain, as a new one would lose the focus and any typed search text.
  expect(screen.getByRole('combobox', { name: 'Music' })).toBe(field)
  expect(field.getAttribute('value')).toBe('Waves')

  rerender(
    <RoomForm list={{ data: undefined, error: new Error('The service is away.'), errorUpdateCount: 1 }} />,
  )
  // Without any data, the error takes the place of the field.
  expect(screen.queryByRole('combobox')).toBeNull()
  refetch.mockClear()
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  expect(refetch).toHaveBeenCalledOnce()
  rerender(<RoomForm list={{ data: [JAZZ] }} />)
  // The click left the focus on the "Try again" button, which disappears once the list has loaded.
  // The focus must then be on the field.
  expect(document.activeElement).toBe(screen.getByRole('combobox', { name: 'Music' }))
})
