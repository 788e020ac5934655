/*
 * Renders the layout while the version is still loading, then delivers it, and checks the
 * placeholder, the lowercase version and the content.
 */
import { act, render, screen } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import * as platform from '@/core/platform/platform'
import { LoginLayout } from './login-layout'

it('shows the version once it has loaded', async () => {
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new Error('offline')))
  // The mock's promise replaces this function with its own `resolve`, so the test decides when the
  // version arrives.
  let resolveVersion = (_version: string) => {}
  vi.spyOn(platform, 'getAppVersion').mockReturnValue(new Promise(resolve => (resolveVersion = resolve)))
  render(<LoginLayout>Card</LoginLayout>)
  expect(screen.getByText('v?.?.?')).toBeDefined()
  await act(async () => resolveVersion('2.0.0-BETA'))
  expect(screen.getByText('v2.0.0-beta')).toBeDefined()
  expect(screen.getByRole('main').textContent).toBe('Card')
})
