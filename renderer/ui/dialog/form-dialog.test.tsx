import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { createMemoryRouter, RouterProvider, useNavigate } from 'react-router'
import { expect, it } from 'vitest'
import '@/core/texts/app-i18n'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { FormDialog } from './form-dialog'

function NewGroup({ title }: { title: string }) {
  const navigate = useNavigate()
  const [isOpen, setIsOpen] = useState(false)
  const form = useRecordForm({
    saved: { name: '' },
    save: async () => {},
    onSaved: () => {
      setIsOpen(false)
      void navigate('/group')
    },
  })
  return (
    <>
      <button type="button" onClick={() => setIsOpen(true)}>
        {title}
      </button>
      <FormDialog
        open={isOpen}
        title={title}
        form={form}
        saveLabel="Save"
        cancelLabel="Cancel"
        onClose={() => setIsOpen(false)}
      >
        <FormField label="Name">
          <VantriInput
            value={form.values.name}
            onChange={event => form.change({ name: event.currentTarget.value })}
          />
        </FormField>
      </FormDialog>
    </>
  )
}

it('asks before discarding changes, also with a second form on the page, and opens with empty fields', async () => {
  const element = (
    <>
      <NewGroup title="Desk" />
      <NewGroup title="Ward" />
    </>
  )
  const routes = ['/', '/group'].map(path => ({ path, element }))
  const router = createMemoryRouter(routes, { initialEntries: ['/group', '/'] })
  render(<RouterProvider router={router} />)
  const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }))
  const name = () => screen.findByRole<HTMLInputElement>('textbox', { name: 'Name' })
  await press('Desk')
  await userEvent.type(await name(), 'Night')
  void router.navigate(-1)
  await press('Stay on page')
  await press('Cancel')
  await press('Discard changes')
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  expect(router.state.location.pathname).toBe('/')

  await press('Desk')
  expect((await name()).value).toBe('')
  await userEvent.type(await name(), 'Day{Enter}')
  await waitFor(() => expect(router.state.location.pathname).toBe('/group'))
  // The closing animation of the dialog is still running.
  screen.getByRole('button', { name: 'Desk', hidden: true }).click()
  await waitFor(() => expect(screen.getByRole('textbox', { name: 'Name' })).toHaveProperty('value', ''))
})
