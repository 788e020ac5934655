// Answers to the name `electron` where Electron's own program is missing. It offers what the shell uses, held to
// Electron's types, and what it doesn't offer is missing loudly.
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
