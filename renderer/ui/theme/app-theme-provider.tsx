import { type ReactNode, useLayoutEffect } from 'react'
import '@fontsource-variable/inter'
import './variables.css'
import './global.css'
import { applyColorMode, useColorModePreference } from './color-mode'
import type { PartnerThemeName } from './themes'

interface AppThemeProviderProps {
  system?: PartnerThemeName
  children?: ReactNode
}

/** Applies the theme and the color mode as attributes of the page, so no component renders again if they change. */
export function AppThemeProvider({ system = 'standard', children }: AppThemeProviderProps) {
  const { colorModePreference } = useColorModePreference()
  useLayoutEffect(() => applyColorMode(colorModePreference), [colorModePreference])
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = system
  }, [system])
  return children
}
