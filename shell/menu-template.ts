// The application menu in the layout of each operating system.
import type { MenuItemConstructorOptions } from 'electron'
import type { ColorMode } from '../bridge/menus'

/**
 * A snapshot from which one template is built. A later change reaches the menu only if the caller
 * builds a new template or changes the finished item, as `setSignedInMenuItemsEnabled` does.
 */
export interface MenuState {
  platform: string
  appName: string
  isSignedIn: boolean
  colorMode: ColorMode
  isDebugMode: boolean
}

/**
 * Functions without a parameter serve directly as click handlers. Electron calls such a handler
 * with the menu item first, so `selectColorMode` and `reload` need a wrapper that passes their own
 * argument instead.
 */
interface MenuActions {
  showAbout: () => void
  openSettings: () => void
  selectColorMode: (mode: ColorMode) => void
  openSupportSite: () => void
  openDevTools: () => void
  /** Reloads the focused window. `isFresh` ignores the cache. */
  reload: (isFresh: boolean) => void
}

type Items = MenuItemConstructorOptions[]

/**
 * One object serves all menus. `as const` keeps the type at the literal `separator`, which a menu
 * item requires, instead of widening it to `string`.
 */
const SEPARATOR = { type: 'separator' } as const

/**
 * Only `darwin` gets the macOS layout. Any other platform, Linux included, gets the File menu and
 * the shorter Edit menu. The result is plain data, and the caller turns it into a real menu.
 */
export function createMenuTemplate(state: MenuState, actions: MenuActions): Items {
  const isMac = state.platform === 'darwin'
  const help: Items = [
    { label: 'Support', click: actions.openSupportSite },
    { label: 'Debug Tools', click: actions.openDevTools },
  ]
  return [
    isMac ? composeAppMenu(state, actions) : composeFileMenu(state, actions),
    { label: 'Edit', submenu: isMac ? MAC_EDIT : EDIT },
    composeViewMenu(state, actions),
    isMac ? MAC_WINDOW : { label: 'Window', submenu: [{ role: 'minimize' }, { role: 'close' }] },
    { role: 'help', submenu: help },
  ]
}

/**
 * Must stay first in the template, because macOS uses the first menu as the application menu.
 */
function composeAppMenu(
  { appName, isSignedIn }: MenuState,
  actions: MenuActions,
): MenuItemConstructorOptions {
  return {
    label: appName,
    submenu: [
      { label: `About ${appName}`, click: actions.showAbout },
      composeSettingsItem('Cmd+,', isSignedIn, actions),
      SEPARATOR,
      { role: 'services' },
      SEPARATOR,
      { role: 'hide' },
      { role: 'hideOthers' },
      { role: 'unhide' },
      SEPARATOR,
      { role: 'quit' },
    ],
  }
}

function composeFileMenu({ isSignedIn }: MenuState, actions: MenuActions): MenuItemConstructorOptions {
  return {
    label: 'File',
    submenu: [
      { label: 'About', click: actions.showAbout },
      composeSettingsItem('Ctrl+S', isSignedIn, actions),
      SEPARATOR,
      { role: 'quit' },
    ],
  }
}

/** Ids of the items that are enabled only while a user is signed in. */
export const SIGNED_IN_MENU_ITEM_IDS = ['settings']

/**
 * The id must stay listed in `SIGNED_IN_MENU_ITEM_IDS`, through which the item is found and
 * switched at sign-in and sign-out. `enabled` also comes from the state, so a menu that is rebuilt
 * in between, for example after a change of the color mode, keeps the right setting.
 */
function composeSettingsItem(accelerator: string, isSignedIn: boolean, { openSettings }: MenuActions) {
  return { id: 'settings', label: 'Settings...', accelerator, enabled: isSignedIn, click: openSettings }
}

function composeViewMenu(
  { colorMode, isDebugMode }: MenuState,
  { selectColorMode, reload }: MenuActions,
): MenuItemConstructorOptions {
  // Each pair holds the mode and its label. `as const` keeps the modes as literals, without which
  // `mode` would be a `string` that `selectColorMode` doesn't accept.
  const themes = [
    ['light', 'Light'],
    ['dark', 'Dark'],
    ['system', 'System'],
  ] as const
  return {
    label: 'View',
    submenu: [
      // Electron's roles for these items would end a call without asking.
      { label: 'Reload', accelerator: 'CmdOrCtrl+R', click: () => reload(false) },
      { label: 'Force Reload', accelerator: 'Shift+CmdOrCtrl+R', click: () => reload(true) },
      SEPARATOR,
      { role: 'resetZoom' },
      { role: 'zoomIn' },
      { role: 'zoomOut' },
      SEPARATOR,
      { role: 'togglefullscreen' },
      SEPARATOR,
      {
        label: 'Theme',
        submenu: themes.map(([mode, label]) => ({
          id: `theme-${mode}`,
          label,
          type: 'radio',
          checked: mode === colorMode,
          // Only reports the choice. The check mark follows `colorMode` of the state, so with
          // `dark` there, `theme-dark` is the checked item of each newly built menu.
          click: () => selectColorMode(mode),
        })),
      },
      ...(isDebugMode ? [{ role: 'toggleDevTools' } as const] : []),
    ],
  }
}

/**
 * Roles bring their own behavior and, where none is given, their label and shortcut. This constant
 * stands below the function that uses it, which works because the function runs only after the
 * module has been loaded.
 */
const EDIT: Items = [
  { role: 'undo' },
  { role: 'redo' },
  SEPARATOR,
  { role: 'cut' },
  { role: 'copy' },
  { role: 'paste' },
  { role: 'delete' },
  SEPARATOR,
  { role: 'selectAll' },
]

const MAC_EDIT: Items = [
  { role: 'undo' },
  { role: 'redo' },
  SEPARATOR,
  { role: 'cut' },
  { role: 'copy' },
  { role: 'paste' },
  { role: 'pasteAndMatchStyle' },
  { role: 'delete' },
  { role: 'selectAll' },
  SEPARATOR,
  { label: 'Speech', submenu: [{ role: 'startSpeaking' }, { role: 'stopSpeaking' }] },
]

/** The role makes macOS list the open windows at the end of this menu. */
const MAC_WINDOW: MenuItemConstructorOptions = {
  role: 'window',
  submenu: [{ role: 'minimize' }, { role: 'zoom' }, SEPARATOR, { role: 'front' }],
}
