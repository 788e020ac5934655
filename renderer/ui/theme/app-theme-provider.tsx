import { type ReactNode, useLayoutEffect } from 'react'
import '@fontsource-variable/inter'
import './variables.css'
import './global.css'
import { showColorMode, useColorMode } from './color-mode'
import type { ThemeName } from './themes'

interface AppThemeProviderProps {
  system?: ThemeName
  children?: ReactNode
}

/** Dresses the page: a theme or a colour mode is one attribute of the page; no component is drawn again. */
export function AppThemeProvider({ system = 'standard', children }: AppThemeProviderProps) {
  const { colorModePreference } = useColorMode()
  useLayoutEffect(() => showColorMode(colorModePreference), [colorModePreference])
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = system
  }, [system])
  return children
}
