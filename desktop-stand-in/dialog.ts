// Replaces Electron's `dialog`. The launcher answers the message boxes: a test in its code, a user in the terminal.
import type { Dialog, MessageBoxOptions } from 'electron'
import { BrowserWindow } from './browser-window'
import { type MessageBox, showBlockingMessageBox, showMessageBox } from './launcher-messages'

type BoxArguments = [BrowserWindow | undefined, MessageBoxOptions] | [MessageBoxOptions]

export const dialog = {
  showMessageBox: async (...given: BoxArguments) => ({
    response: await showMessageBox(describeBox(given)),
    checkboxChecked: false,
  }),
  showMessageBoxSync: (...given: BoxArguments) => showBlockingMessageBox(describeBox(given)),
  showErrorBox: (title: string, message: string) => {
    showBlockingMessageBox(describeBox([{ type: 'error', title, message }]))
  },
} satisfies Pick<Dialog, 'showErrorBox'> & Record<'showMessageBox' | 'showMessageBoxSync', unknown>

function describeBox(given: BoxArguments): MessageBox {
  const [owner, options] = given.length === 2 ? given : [undefined, given[0]]
  if (owner instanceof BrowserWindow && owner.isDestroyed()) throw new TypeError('Object has been destroyed')
  const { type = 'none', title = '', message, detail = '', buttons = ['OK'], cancelId } = options
  const isRefusal = (button: string) => /^(cancel|no)$/i.test(button)
  return {
    type,
    title,
    message,
    detail,
    buttons,
    cancelId: cancelId ?? Math.max(buttons.findIndex(isRefusal), 0),
  }
}
