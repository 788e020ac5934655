/*
 * Checks that postponing an update hides the banner for that version only. The test moves the
 * shared update state through its steps and looks at what the banner renders.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it, vi } from 'vitest'
import { mockShell } from '@/core/desktop/mock-shell'
import { changeAppUpdateState } from '@/core/updates/update-state'
import { AppVersionBanner } from './app-version-banner'

afterEach(() => {
  // The update state lives outside the component, so it would carry over to the next test.
  changeAppUpdateState({ step: 'none', version: null })
  vi.unstubAllGlobals()
})

it('stays hidden in the desktop app after it was postponed, until a newer version was downloaded', async () => {
  mockShell()
  vi.stubGlobal('fetch', vi.fn().mockRejectedValue(new Error('offline')))
  render(<AppVersionBanner onShowCallback={() => {}} />)
  const check = (version: string) => {
    // Passing through `checking` clears the version, so the second 1.2.0 arrives as a new download
    // and the postponement has to outlast the gap.
    act(() => changeAppUpdateState({ step: 'checking', version: null }))
    act(() => changeAppUpdateState({ step: 'downloaded', version }))
  }
  check('1.2.0')
  await userEvent.click(screen.getByRole('button', { name: 'Remind me later' }))
  check('1.2.0')
  expect(screen.queryByRole('button')).toBeNull()
  check('1.3.0')
  expect(screen.getByText('Version 1.3.0 of Vantri is available!')).toBeTruthy()
})
