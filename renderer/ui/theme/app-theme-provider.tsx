import { type ReactNode, useEffect, useLayoutEffect } from 'react'
import './variables.css'
import './global.css'
import { followOtherWindows } from './color-mode'
import type { ThemeName } from './themes'

interface AppThemeProviderProps {
  system?: ThemeName
  children?: ReactNode
}

/** Dresses the page. A change of theme changes one attribute; no component is drawn again for it. */
export function AppThemeProvider({ system = 'standard', children }: AppThemeProviderProps) {
  useLayoutEffect(() => {
    document.documentElement.dataset.theme = system
  }, [system])
  useEffect(followOtherWindows, [])
  return children
}
