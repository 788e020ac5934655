// Shows the application menu and updates it when the user signs in or changes the color mode.
import { app, BrowserWindow, Menu } from 'electron'
import type { ColorMode } from '../bridge/menus'
import { showAboutDialog } from './about-box'
import { deployment, isDebugMode } from './installation'
import { openExternally } from './links'
import { machine } from './machine'
import { getMainWindow, sendToMainWindow } from './main-window'
import { createMenuTemplate, SIGNED_IN_MENU_ITEM_IDS } from './menu-template'
import { getPopupWindow } from './popup-window'
import { confirmAndReloadWindow } from './quit-guard'

let isSignedIn = false
let colorMode: ColorMode = 'light'

export function showMenu(): void {
  const state = { platform: machine.platform, appName: app.name, isSignedIn, colorMode, isDebugMode }
  const template = createMenuTemplate(state, {
    showAbout: () => showAboutDialog(BrowserWindow.getFocusedWindow() ?? undefined),
    openSettings: () => sendToMainWindow('open-settings'),
    selectColorMode: mode => {
      sendToMainWindow('set-color-mode', mode)
      // Electron has already checked the clicked item, but the page decides which mode applies. So this restores the
      // check mark of the current mode.
      showMenu()
    },
    openSupportSite: () => openExternally(deployment.supportSite),
    openDevTools: openDevToolsOfBothWindows,
    reload: isFresh => confirmAndReloadWindow(BrowserWindow.getFocusedWindow(), isFresh),
  })
  Menu.setApplicationMenu(Menu.buildFromTemplate(template))
}

export function setSignedInMenuItemsEnabled(signedIn: boolean): void {
  isSignedIn = signedIn
  for (const id of SIGNED_IN_MENU_ITEM_IDS) {
    const item = Menu.getApplicationMenu()?.getMenuItemById(id)
    if (item) item.enabled = signedIn
  }
}

export function showColorModeInMenu(mode: ColorMode): void {
  if (mode === colorMode) return
  colorMode = mode
  showMenu()
}

export function openDevToolsOfBothWindows(): void {
  for (const window of [getMainWindow(), getPopupWindow()]) {
    window?.webContents.openDevTools({ mode: 'detach' })
  }
}
