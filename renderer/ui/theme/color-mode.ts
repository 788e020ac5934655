// The user's choice between light and dark. It stands as an attribute on the page's root element, from which
// every colour follows: each variable holds both of its values, so no component has to ask for the mode.
import { getDefaultStore, useAtom } from 'jotai'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asOneOf } from '@/core/storage/stored-shapes'

type ColorModePreference = 'light' | 'dark' | 'system'

const colorModeAtom = storedAtom<ColorModePreference>(
  StorageKey.ColorMode,
  'light',
  asOneOf('light', 'dark', 'system'),
  { parse: text => text, stringify: preference => preference },
)

export function useColorMode() {
  const [colorModePreference, setColorMode] = useAtom(colorModeAtom)
  return { colorModePreference, setColorMode }
}

export function showColorMode(preference: ColorModePreference): void {
  document.documentElement.dataset.colorMode = preference
}

// At once, as this file loads: nothing is drawn in the wrong mode first.
showColorMode(getDefaultStore().get(colorModeAtom))
