// Replaces the module `electron` where Electron's binary is missing. It contains only what the shell uses, and is
// checked against Electron's types.
export { app } from './app'
export { BrowserWindow } from './browser-window'
export {
  autoUpdater,
  clipboard,
  globalShortcut,
  Notification,
  nativeTheme,
  shell,
  systemPreferences,
} from './desktop'
export { dialog } from './dialog'
export { ipcMain } from './ipc-main'
export { Menu, MenuItem } from './menu'
export { net } from './net'
export { protocol } from './private-scheme'
export { screen } from './screen'
export { session } from './session'
