// Switches back to the production channel without the help of a page: by a global shortcut, or by a command line switch
// for the support. Both restart the same version, and its next check finds the release of that channel.
import { dialog } from 'electron'
import { logToMainPage } from '../log'
import { registerShortcut } from '../shortcuts'
import { CHANNEL_ROLLBACK_SWITCH } from '../shutdown'
import { findChannelByName, getCurrentChannel, saveChannel, selectChannel } from './release-channels'
import { restartSameVersionImmediately } from './update-flow'

const SHORTCUT = 'Shift+Alt+R'
const PRODUCTION = 'prod'

/** Registers the shortcut that switches back to the production channel, after a question. */
export function registerProductionChannelShortcut(): void {
  registerShortcut(SHORTCUT, () => void confirmRollback())
}

async function confirmRollback(): Promise<void> {
  if (getCurrentChannel() === PRODUCTION) {
    await dialog.showMessageBox({
      type: 'info',
      title: 'Already on Production',
      message: 'You are already on the Production channel.',
      buttons: ['OK'],
    })
    return
  }
  const rollBackButton = 1
  const { response } = await dialog.showMessageBox({
    type: 'question',
    title: 'Emergency Rollback',
    message: 'Rollback to Production?',
    detail: 'This will switch to the Production release channel and restart the app.',
    buttons: ['Cancel', 'Rollback & Restart'],
    defaultId: rollBackButton,
    cancelId: 0,
  })
  if (response !== rollBackButton) return
  try {
    if (!findChannelByName(PRODUCTION)) throw new Error(`Invalid channel: ${PRODUCTION}`)
    selectChannel(PRODUCTION)
    saveChannel()
    restartSameVersionImmediately()
  } catch (error) {
    console.error('Emergency rollback failed:', error)
    await dialog.showMessageBox({
      type: 'error',
      title: 'Rollback Failed',
      message: 'Failed to switch to Production channel.',
      detail: String(error),
      buttons: ['OK'],
    })
  }
}

/**
 * Switches to the production channel if the app was started with `--emergency-rollback`. Restarts the app when the user
 * has closed the message.
 */
export async function handleRollbackCommandLineOption(): Promise<void> {
  if (!process.argv.includes(CHANNEL_ROLLBACK_SWITCH)) return
  const name = getCurrentChannel()
  logToMainPage(`Emergency rollback: ${findChannelByName(name)?.displayName ?? name} → Production`)
  selectChannel(PRODUCTION)
  saveChannel()
  try {
    await dialog.showMessageBox({
      type: 'warning',
      title: 'Emergency Channel Rollback',
      message: 'Switching to Production channel',
      detail: 'The app will now switch to the Production channel and restart.',
      buttons: ['OK'],
    })
  } catch (error) {
    logToMainPage(`Emergency rollback goes on without its dialog: ${error}`)
  }
  restartSameVersionImmediately()
}
