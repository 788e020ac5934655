// Keeps the application menu and the page in the same state.
import { isFlag, isOneOf, isRecord } from './checks'
import { notice, shellNotice } from './message'

export type ColorMode = 'light' | 'dark' | 'system'

interface MenuChoice {
  enableAuthedMenuItems: boolean
}

const isColorMode = isOneOf<ColorMode>('light', 'dark', 'system')

export const pageNotices = {
  'update-menus-after-auth': notice<[choice: MenuChoice]>(
    'main',
    isRecord<MenuChoice>({ enableAuthedMenuItems: isFlag }),
  ),
  'color-mode-changed': notice<[mode: ColorMode]>('main', isColorMode),
  'open-devtools': notice('any'),
}

export const shellNotices = {
  'open-settings': shellNotice(),
  'set-color-mode': shellNotice<[mode: ColorMode]>(isColorMode),
}
