// Replaces Electron's `dialog`. Message boxes are shown by the launcher: to a test, or to the user in the terminal.
import type { Dialog, MessageBoxOptions } from 'electron'
import { BrowserWindow } from './browser-window'
import { type MessageBox, showBlockingMessageBox, showMessageBox } from './launcher-messages'

/**
 * The owner window is optional and comes first, so the number of arguments tells the two forms
 * apart.
 */
type BoxArguments = [BrowserWindow | undefined, MessageBoxOptions] | [MessageBoxOptions]

export const dialog = {
  // The arguments are checked inside the async function, so a destroyed owner rejects the promise.
  // `showMessageBoxSync` throws at once instead.
  showMessageBox: async (...args: BoxArguments) => ({
    response: await showMessageBox(createMessageBox(args)),
    checkboxChecked: false,
  }),
  showMessageBoxSync: (...args: BoxArguments) => showBlockingMessageBox(createMessageBox(args)),
  showErrorBox: (title: string, message: string) => {
    showBlockingMessageBox(createMessageBox([{ type: 'error', title, message }]))
  },
} satisfies Pick<Dialog, 'showErrorBox'> & Record<'showMessageBox' | 'showMessageBoxSync', unknown>

function createMessageBox(args: BoxArguments): MessageBox {
  const [owner, options] = args.length === 2 ? args : [undefined, args[0]]
  // `isDestroyed` is the method that keeps working on a closed window, so it can be called here.
  if (owner instanceof BrowserWindow && owner.isDestroyed()) throw new TypeError('Object has been destroyed')
  const { type = 'none', title = '', message, detail = '', buttons = ['OK'], cancelId } = options
  const isCancelButton = (button: string) => /^(cancel|no)$/i.test(button)
  // An explicit `cancelId` wins, even 0. Otherwise the first button named Cancel or No counts:
  // [`Save`, `No`, `Cancel`] gives 1. Without such a button, `findIndex` gives -1, which becomes
  // 0.
  return {
    type,
    title,
    message,
    detail,
    buttons,
    cancelId: cancelId ?? Math.max(buttons.findIndex(isCancelButton), 0),
  }
}
