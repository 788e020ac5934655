import { useEffect } from 'react'
import { getBridge } from '@/core/platform/platform'
import { useColorMode } from '@/ui/theme/color-mode'

/** Keeps the shell (its menus, its windows' frames) in the colour mode of the page, and the page in the shell's. */
export function ColorModeSync() {
  const { colorModePreference, setColorMode } = useColorMode()
  useEffect(() => getBridge()?.receive('set-color-mode', setColorMode), [setColorMode])
  useEffect(() => {
    getBridge()?.send('color-mode-changed', colorModePreference)
  }, [colorModePreference])
  return null
}
