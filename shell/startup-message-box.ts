/*
 * Looks up a message for the running version in the service's feed and shows it as a dialog.
 * Failures are only logged, so they don't reject the promise.
 */
import { dialog, net } from 'electron'
import { deployment, version } from './installation'
import { openExternally } from './links'
import { selectStartupMessage } from './startup-message'

/** Shows a message of the service for users of this version, if there is one. */
export async function showStartupMessage(): Promise<void> {
  try {
    const feedResponse = await net.fetch(deployment.startupMessages)
    const entry = selectStartupMessage(await feedResponse.json(), version, Date.now())
    if (!entry) return
    const { buttons, ...texts } = entry
    const cancelId = buttons.findIndex(({ isCancel }) => isCancel)
    const { response } = await dialog.showMessageBox({
      ...texts,
      buttons: buttons.map(({ text }) => text),
      ...(cancelId >= 0 && { cancelId }),
    })
    // `response` is the index of the clicked button, which also fits `buttons` because `map` keeps
    // the order.
    const url = buttons[response]?.url
    if (url) await openExternally(url)
  } catch (error) {
    console.error('Error fetching messages:', error)
  }
}
