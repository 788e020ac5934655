// Keeps the application menu and the page in the same state.
import { isBoolean, isObjectWith, isOneOf } from './checks'
import { definePageMessage, defineShellMessage } from './message'

export type ColorMode = 'light' | 'dark' | 'system'

interface MenuChoice {
  enableAuthedMenuItems: boolean
}

const isColorMode = isOneOf<ColorMode>('light', 'dark', 'system')

export const pageMessages = {
  'update-menus-after-auth': definePageMessage<[choice: MenuChoice]>(
    'main',
    isObjectWith<MenuChoice>({ enableAuthedMenuItems: isBoolean }),
  ),
  'color-mode-changed': definePageMessage<[mode: ColorMode]>('main', isColorMode),
  'open-devtools': definePageMessage('any'),
}

export const shellMessages = {
  'open-settings': defineShellMessage(),
  'set-color-mode': defineShellMessage<[mode: ColorMode]>(isColorMode),
}
