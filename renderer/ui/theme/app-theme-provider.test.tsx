import { act, render, screen } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { AppThemeProvider } from './app-theme-provider'
import { useColorModePreference } from './color-mode'

const page = document.documentElement.dataset

const renderScreen = vi.fn()
function Screen() {
  renderScreen()
  return null
}

function ColorModeButton() {
  const { colorModePreference, setColorMode } = useColorModePreference()
  return (
    <button type="button" onClick={() => setColorMode('dark')}>
      {colorModePreference}
    </button>
  )
}

it('sets theme and color mode as attributes of the page, renders no child again and stores the mode', () => {
  const children = [<Screen key="screen" />, <ColorModeButton key="chooser" />]
  const { rerender } = render(<AppThemeProvider>{children}</AppThemeProvider>)
  expect({ ...page }).toMatchObject({ theme: 'standard', colorMode: 'light' })

  rerender(<AppThemeProvider system="tiblen">{children}</AppThemeProvider>)
  act(() => screen.getByRole('button').click())
  expect({ ...page }).toMatchObject({ theme: 'tiblen', colorMode: 'dark' })
  expect(localStorage.getItem('colorMode')).toBe('dark')

  // The user changes the color mode in another window.
  localStorage.setItem('colorMode', 'system')
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: 'colorMode' })))
  expect([page.colorMode, screen.getByRole('button').textContent]).toEqual(['system', 'system'])
  expect(renderScreen).toHaveBeenCalledTimes(1)
})

it('ignores an unknown stored mode', () => {
  localStorage.setItem('colorMode', 'sepia')
  render(<AppThemeProvider />)
  expect(page.colorMode).toBe('light')
})
