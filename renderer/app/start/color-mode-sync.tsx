import { useEffect } from 'react'
import { getBridge } from '@/core/platform/platform'
import { useColorMode } from '@/ui/theme/color-mode'

/** Synchronizes the color mode with the desktop shell, which uses it for menus and window frames. */
export function ColorModeSync() {
  const { colorModePreference, setColorMode } = useColorMode()
  useEffect(() => getBridge()?.receive('set-color-mode', setColorMode), [setColorMode])
  useEffect(() => {
    getBridge()?.send('color-mode-changed', colorModePreference)
  }, [colorModePreference])
  return null
}
