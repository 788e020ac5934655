import { useEffect } from 'react'
import { getBridge } from '@/core/platform/platform'
import { useColorMode } from '@/ui/theme/color-mode'

/** Keeps the shell (its menus, its windows' frames) in the colour mode of the page, and the page in the shell's. */
export function ColorModeSync() {
  const { colorModePreference, setColorMode } = useColorMode()
  useEffect(() => {
    const bridge = getBridge()
    bridge?.receive?.('set-color-mode', mode => {
      if (mode === 'light' || mode === 'dark' || mode === 'system') setColorMode(mode)
    })
    return () => bridge?.removeAllListeners?.('set-color-mode')
  }, [setColorMode])
  useEffect(() => {
    getBridge()?.send?.('color-mode-changed', colorModePreference)
  }, [colorModePreference])
  return null
}
