import { act, render, screen } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { AppThemeProvider } from './app-theme-provider'
import { useColorMode } from './color-mode'

const page = document.documentElement.dataset

const drawScreen = vi.fn()
function Screen() {
  drawScreen()
  return null
}

function Chooser() {
  const { colorModePreference, setColorMode } = useColorMode()
  return (
    <button type="button" onClick={() => setColorMode('dark')}>
      {colorModePreference}
    </button>
  )
}

it('changes theme and colour mode by an attribute of the page, draws nothing again and keeps the choice', () => {
  const children = [<Screen key="screen" />, <Chooser key="chooser" />]
  const { rerender } = render(<AppThemeProvider>{children}</AppThemeProvider>)
  expect({ ...page }).toMatchObject({ theme: 'standard', colorMode: 'light' })

  rerender(<AppThemeProvider system="tiblen">{children}</AppThemeProvider>)
  act(() => screen.getByRole('button').click())
  expect({ ...page }).toMatchObject({ theme: 'tiblen', colorMode: 'dark' })
  expect(localStorage.getItem('colorMode')).toBe('dark')

  // Another window of the app chooses.
  localStorage.setItem('colorMode', 'system')
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'colorMode' })))
  expect([page.colorMode, screen.getByRole('button').textContent]).toEqual(['system', 'system'])
  expect(drawScreen).toHaveBeenCalledTimes(1)
})

it('ignores a stored mode that it does not know', () => {
  localStorage.setItem('colorMode', 'sepia')
  render(<AppThemeProvider />)
  expect(page.colorMode).toBe('light')
})
