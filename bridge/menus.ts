// Keeps the application menu and the page in the same state.
import { isBoolean, isObjectWith, isOneOf } from './checks'
import { definePageMessage, defineShellMessage } from './message'

export type ColorMode = 'light' | 'dark' | 'system'

interface MenuState {
  enableAuthedMenuItems: boolean
}

const isColorMode = isOneOf<ColorMode>('light', 'dark', 'system')

export const pageMessages = {
  'update-menus-after-auth': definePageMessage<[state: MenuState]>(
    'main',
    isObjectWith<MenuState>({ enableAuthedMenuItems: isBoolean }),
  ),
  'color-mode-changed': definePageMessage<[mode: ColorMode]>('main', isColorMode),
  'open-devtools': definePageMessage('any'),
}

export const shellMessages = {
  'open-settings': defineShellMessage(),
  'set-color-mode': defineShellMessage<[mode: ColorMode]>(isColorMode),
}
