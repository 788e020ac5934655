// Keeps the application menu and the page in the same state.
import { isBoolean, isObjectWith, isOneOf } from './checks'
import { defineMessageToPage, defineMessageToShell } from './message'

export type ColorMode = 'light' | 'dark' | 'system'

interface MenuState {
  enableAuthedMenuItems: boolean
}

const isColorMode = isOneOf<ColorMode>('light', 'dark', 'system')

export const messagesToShell = {
  'update-menus-after-auth': defineMessageToShell<[state: MenuState]>(
    'main',
    isObjectWith<MenuState>({ enableAuthedMenuItems: isBoolean }),
  ),
  'color-mode-changed': defineMessageToShell<[mode: ColorMode]>('main', isColorMode),
  'open-devtools': defineMessageToShell('any'),
}

export const messagesToPages = {
  'open-settings': defineMessageToPage(),
  'set-color-mode': defineMessageToPage<[mode: ColorMode]>(isColorMode),
}
