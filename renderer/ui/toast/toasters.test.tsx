import { act, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, it, vi } from 'vitest'
import '@/core/texts/app-i18n'
import { appToaster, showErrorToast } from '@/core/announcements/toasts'
import { Toasters } from './toasters'

afterEach(() => act(() => appToaster.remove()))

it('announces toasts to screen readers, and lets the user close them while typing', async () => {
  render(
    <>
      <Toasters />
      <textarea />
    </>,
  )
  act(() => showErrorToast({ message: 'Not saved' }))
  const toast = await screen.findByRole('status', { name: 'Not saved' })
  expect(toast.closest('[aria-live=polite]')).toBeTruthy()

  const onUndo = vi.fn()
  act(() => {
    appToaster.create({ title: 'Deleted', action: { label: 'Undo', onClick: onUndo } })
  })
  await userEvent.click(await screen.findByRole('button', { name: 'Undo' }))
  expect(onUndo).toHaveBeenCalledTimes(1)

  act(() => {
    appToaster.create({ title: 'Moved', closable: true })
  })
  const moved = await screen.findByRole('status', { name: 'Moved' })
  await userEvent.click(screen.getByRole('textbox'))
  await userEvent.click(screen.getByRole('button', { name: 'Close' }))
  await waitFor(() => expect(moved.dataset.state).toBe('closed'))
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
})

function ToastOnMount() {
  useEffect(() => showErrorToast({ message: 'Wrong link' }), [])
  return null
}

it('shows a toast that is created while the page mounts', async () => {
  // Without `act`, effects run some time after the first paint, as in a browser.
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', false)
  const root = createRoot(document.createElement('div'))
  root.render([<Toasters key="toasters" />, <ToastOnMount key="herald" />])
  await vi.waitFor(() => expect(screen.getAllByRole('status', { name: 'Wrong link' })).toHaveLength(1))
  root.unmount()
  vi.unstubAllGlobals()
})

it.each([
  [undefined, 1],
  [false, 0],
])('with `closable` %s, a click closes a toast %i times', async (closable, times) => {
  const dismiss = vi.spyOn(appToaster, 'dismiss')
  render(<Toasters />)
  act(() => {
    appToaster.create({ title: 'Moved', meta: { closable } })
  })
  await userEvent.click(await screen.findByText('Moved'))
  expect(dismiss).toHaveBeenCalledTimes(times)
  dismiss.mockRestore()
})
