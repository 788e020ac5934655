// Keeps the application menu and the page in the same state.
import { isBoolean, isOneOf, isRecord } from './checks'
import { pageMessage, shellMessage } from './message'

export type ColorMode = 'light' | 'dark' | 'system'

interface MenuChoice {
  enableAuthedMenuItems: boolean
}

const isColorMode = isOneOf<ColorMode>('light', 'dark', 'system')

export const pageMessages = {
  'update-menus-after-auth': pageMessage<[choice: MenuChoice]>(
    'main',
    isRecord<MenuChoice>({ enableAuthedMenuItems: isBoolean }),
  ),
  'color-mode-changed': pageMessage<[mode: ColorMode]>('main', isColorMode),
  'open-devtools': pageMessage('any'),
}

export const shellMessages = {
  'open-settings': shellMessage(),
  'set-color-mode': shellMessage<[mode: ColorMode]>(isColorMode),
}
