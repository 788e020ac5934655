/*
 * Checks that a typed track name is protected when the user navigates away. The form is rendered
 * on one of two routes, and the test goes back twice, first staying and then discarding.
 */
import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { expect, it } from 'vitest'
import { noop } from '@/core/page/noop'
import { hasUnsavedWorkAtom } from '@/core/session/unsaved-work'
import { AudioTrackUploadForm } from './upload-form'

it('asks before another page discards what the user has entered', async () => {
  // A function, so that each check reads the current value from Jotai's default store.
  const hasUnsavedWork = () => getDefaultStore().get(hasUnsavedWorkAtom)
  const form = <AudioTrackUploadForm pbxId={7} onBusyChange={noop} onClose={noop} />
  const routes = [
    { path: '/music', element: form },
    { path: '/calls', element: null },
  ]
  // The router starts at the last entry, `/music`, so going back by one leads to `/calls`.
  const router = createMemoryRouter(routes, { initialEntries: ['/calls', '/music'] })
  render(<RouterProvider router={router} />)
  expect(hasUnsavedWork()).toBe(false)
  await userEvent.type(screen.getByRole('textbox'), 'Piano')
  expect(hasUnsavedWork()).toBe(true)

  await act(() => router.navigate(-1))
  await userEvent.click(await screen.findByRole('button', { name: 'Stay on page' }))
  expect(screen.getByDisplayValue('Piano')).toBeTruthy()
  await act(() => router.navigate(-1))
  await userEvent.click(await screen.findByRole('button', { name: 'Discard changes' }))
  // Waits, because the flag may be reset slightly after the click.
  await waitFor(() => expect(hasUnsavedWork()).toBe(false))
  expect(router.state.location.pathname).toBe('/calls')
})
