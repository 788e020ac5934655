/*
 * Runs the guard in a small form with a real router, a draft and a mutation, since its behavior
 * depends on how these interact. Typing makes the draft differ from its record, and the tests then
 * leave by closing, saving or navigating. They check whether the question appears and where the
 * user ends up.
 */
import { QueryClientProvider, useMutation } from '@tanstack/react-query'
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { createMemoryRouter, RouterProvider, useNavigate } from 'react-router'
import { expect, it } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { useRecordDraft } from '@/ui/fields/record-draft'
import { UnsavedChangesDialog } from '../dialog/unsaved-changes-dialog'
import { useUnsavedChangesGuard } from './use-unsaved-changes-guard'

/**
 * The result of the next save, shared by the tests. It is resolved at first, and the last test
 * swaps in a promise that it resolves itself.
 */
let saved = Promise.resolve()

function Form() {
  const navigate = useNavigate()
  const [isOpen, setIsOpen] = useState(true)
  const { values, hasChanges, change, discardChanges } = useRecordDraft({ name: 'Desk' })
  const { leave, blocker } = useUnsavedChangesGuard(hasChanges)
  const save = useMutation({
    mutationFn: (_typed: object) => saved,
    // TanStack Query runs this handler before the one passed to `mutate`, so the draft is
    // discarded before the form navigates. In the other order, the guard would still see changes.
    onSuccess: (_, typed) => discardChanges(typed),
  })
  return (
    <>
      {isOpen && <input value={values.name} onChange={event => change({ name: event.target.value })} />}
      <button type="button" onClick={() => leave(() => setIsOpen(false))}>
        Close
      </button>
      <button type="button" onClick={() => save.mutate(values, { onSuccess: () => void navigate('/list') })}>
        Save
      </button>
      <button type="button" onClick={() => save.mutate(values)}>
        Keep
      </button>
      <UnsavedChangesDialog blocker={blocker} />
    </>
  )
}

function open() {
  const routes = [
    { path: '/form', element: <Form /> },
    { path: '/list', element: null },
  ]
  const router = createMemoryRouter(routes, { initialEntries: ['/form'] })
  render(
    <QueryClientProvider client={queryClient}>
      <RouterProvider router={router} />
    </QueryClientProvider>,
  )
  return router
}
const press = async (name: string) => userEvent.click(await screen.findByRole('button', { name }))

it('does not ask when a form opens another page right after saving', async () => {
  const router = open()
  await userEvent.type(screen.getByRole('textbox'), ' 2')
  await press('Save')
  await waitFor(() => expect(router.state.location.pathname).toBe('/list'))
})

it('closes a form only after the user has agreed to discard the changes', async () => {
  open()
  await userEvent.type(screen.getByRole('textbox'), ' 2')
  // `leave` only stores the closing action while there are changes. Staying drops that action, so
  // the second press has to ask again.
  await press('Close')
  await press('Stay on page')
  expect(screen.getByDisplayValue('Desk 2')).toBeTruthy()
  await press('Close')
  await press('Discard changes')
  expect(screen.queryByDisplayValue('Desk 2')).toBeNull()
})

it('asks once before a switch to another PBX, although the form stays open until that has loaded', async () => {
  const router = open()
  await userEvent.type(screen.getByRole('textbox'), ' 2')
  // The path stays the same but state is added, which the guard treats as leaving.
  await act(() => router.navigate('/form', { replace: true, state: { pbx: 8 } }))
  await press('Discard changes')
  await waitFor(() => expect(router.state.location.state).toEqual({ pbx: 8 }))
  // Removing the state again must pass without a question, even though the draft still has its
  // changes. A blocked navigation would leave `{ pbx: 8 }` in place.
  await act(() => router.navigate('/form', { replace: true, state: null }))
  expect(router.state.location.state).toBeNull()
})

it('closes the question once the changes are saved', async () => {
  const router = open()
  let finish = () => {}
  saved = new Promise(resolve => (finish = resolve))
  await userEvent.type(screen.getByRole('textbox'), ' 2')
  // Saves without navigating. The promise is still pending, so the form has unsaved changes when
  // the router is asked to leave.
  await press('Keep')
  await act(() => router.navigate('/list'))
  expect(await screen.findByRole('alertdialog', { name: 'Unsaved changes' })).toBeTruthy()
  await act(async () => finish())
  await waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  // The save resets the blocked navigation and does not resume it, so the form stays open.
  expect(router.state.location.pathname).toBe('/form')
})
