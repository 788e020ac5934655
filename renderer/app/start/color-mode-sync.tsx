import { useEffect } from 'react'
import { getShellBridge } from '@/core/platform/platform'
import { useColorModePreference } from '@/ui/theme/color-mode'

/** Synchronizes the color mode with the desktop shell, which uses it for menus and window frames. */
export function ColorModeSync() {
  const { colorModePreference, setColorMode } = useColorModePreference()
  useEffect(() => getShellBridge()?.receive('set-color-mode', setColorMode), [setColorMode])
  useEffect(() => {
    getShellBridge()?.send('color-mode-changed', colorModePreference)
  }, [colorModePreference])
  return null
}
