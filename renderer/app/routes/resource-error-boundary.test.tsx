import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createBrowserRouter, Outlet, RouterProvider } from 'react-router'
import { expect, it, vi } from 'vitest'
import * as crashReports from '@/core/logging/crash-reports'
import { fetchPage } from './lazy-page'
import { ResourceErrorBoundary } from './resource-error-boundary'

function Broken({ failure }: { failure: unknown }): never {
  throw failure
}

it('sends the details of a program error only to crash reporting, and returns to the area', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const report = vi.spyOn(crashReports, 'captureException').mockImplementation(() => {})
  const failure = new TypeError("Cannot read properties of null (reading 'id')")
  const routes = [
    { path: '/faxes', element: 'All faxes' },
    { path: '/faxes/*', element: <Broken failure={failure} />, errorElement: <ResourceErrorBoundary /> },
  ]
  history.replaceState(null, '', '/faxes/9/pages')
  render(<RouterProvider router={createBrowserRouter(routes)} />)
  expect((await screen.findByRole('alert')).textContent).toBe('An unexpected error occurred.Take me back')
  expect(report).toHaveBeenCalledExactlyOnceWith(failure)
  await userEvent.click(screen.getByRole('button', { name: 'Take me back' }))
  expect(await screen.findByText('All faxes')).toBeDefined()
})

it.each([
  { released: __APP_VERSION__, text: 'Something went wrong.', button: 'Try again' },
  { released: '99.0.0', text: 'A new version of the Vantri Web App is available!', button: 'Update Now' },
])('offers "$button" if a script is missing and the released version is $released', async expected => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(window, 'fetch').mockImplementation(async () => Response.json({ version: expected.released }))
  const load = () => Promise.reject(new TypeError('Failed to fetch dynamically imported module: /faxes.js'))
  const routes = [
    {
      path: '/',
      element: <Outlet />,
      hydrateFallbackElement: 'Starting',
      children: [{ path: 'faxes', ...fetchPage(load) }],
    },
  ]
  history.replaceState(null, '', '/faxes')
  render(<RouterProvider router={createBrowserRouter(routes)} />)
  expect(await screen.findByRole('button', { name: expected.button })).toBeDefined()
  expect(screen.getByRole('alert').textContent).toContain(expected.text)
})
