// Keeps the application menu and the page in the same state.
import { createObjectTypeGuard, createOneOfTypeGuard, isBoolean } from './checks'
import { defineMessageToPage, defineMessageToShell } from './message'

export type ColorMode = 'light' | 'dark' | 'system'

interface MenuState {
  enableAuthedMenuItems: boolean
}

const isColorMode = createOneOfTypeGuard<ColorMode>('light', 'dark', 'system')

export const messagesToShell = {
  'update-menus-after-auth': defineMessageToShell<[state: MenuState]>(
    'main',
    createObjectTypeGuard<MenuState>({ enableAuthedMenuItems: isBoolean }),
  ),
  'color-mode-changed': defineMessageToShell<[mode: ColorMode]>('main', isColorMode),
  'open-devtools': defineMessageToShell('any'),
}

export const messagesToPages = {
  'open-settings': defineMessageToPage(),
  'set-color-mode': defineMessageToPage<[mode: ColorMode]>(isColorMode),
}
