// The user's choice between light and dark. It stands as an attribute on the page's root element, from which
// every colour follows; it is set as soon as this file loads, before anything is drawn.
import { useSyncExternalStore } from 'react'
import { StorageKey } from '@/core/storage/storage-keys'

export type ColorModePreference = 'light' | 'dark' | 'system'

const listeners = new Set<() => void>()

/** The colour mode that the user chose. Colours need no hook: each variable holds both of its values. */
export function useColorMode() {
  return { colorModePreference: useSyncExternalStore(subscribe, readShown), setColorMode }
}

function setColorMode(preference: ColorModePreference): void {
  localStorage.setItem(StorageKey.ColorMode, preference)
  show(preference)
}

/** Takes over what another window of the app has chosen. */
export function followOtherWindows(): () => void {
  const takeOver = (event: StorageEvent) => {
    if (event.key === StorageKey.ColorMode || event.key === null) show(readStored())
  }
  window.addEventListener('storage', takeOver)
  return () => window.removeEventListener('storage', takeOver)
}

function subscribe(onChange: () => void): () => void {
  listeners.add(onChange)
  return () => listeners.delete(onChange)
}

function show(preference: ColorModePreference): void {
  document.documentElement.dataset.colorMode = preference
  for (const listener of listeners) listener()
}

function readShown(): ColorModePreference {
  return toPreference(document.documentElement.dataset.colorMode)
}

function readStored(): ColorModePreference {
  return toPreference(localStorage.getItem(StorageKey.ColorMode))
}

function toPreference(value: string | null | undefined): ColorModePreference {
  return value === 'dark' || value === 'system' ? value : 'light'
}

show(readStored())
