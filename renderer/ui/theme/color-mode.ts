// The light or dark mode that the user has selected. It is an attribute of the page's root element. Each CSS variable
// for a color contains the values of both modes, so no component needs to read the mode.
import { getDefaultStore, useAtom } from 'jotai'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import { createStoredEnumParser } from '@/core/storage/stored-value-parsers'

type ColorModePreference = 'light' | 'dark' | 'system'

const colorModeAtom = createStoredAtom<ColorModePreference>(
  StorageKey.ColorMode,
  'light',
  createStoredEnumParser('light', 'dark', 'system'),
  { format: { parse: text => text, stringify: preference => preference } },
)

export function useColorModePreference() {
  const [colorModePreference, setColorMode] = useAtom(colorModeAtom)
  return { colorModePreference, setColorMode }
}

export function applyColorMode(preference: ColorModePreference): void {
  document.documentElement.dataset.colorMode = preference
}

// Applied as soon as this file loads, so that the first paint has the right colors.
applyColorMode(getDefaultStore().get(colorModeAtom))
