// The keys that dial the number which was copied in any other program.
import { showErrorToast, showSuccessToast } from '@/core/page/toasts'
import { getBridge } from '@/core/platform/platform'
import { readLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { appI18n } from '@/core/texts/app-i18n'
import type { ShellValues, WindowBridge } from '../../../shell/bridge/contract'
import { hearShell } from './shell-link'

type Result = ShellValues<'global-copy-number-hotkey-result'>[0]

/**
 * Tells the shell which keys they are, and the user whether the system lets the app have them. The shell asks once
 * after each load of the page: by then nobody may have signed in, so it is told unasked.
 */
export function initGetCopyNumberHotKeyResultListener(
  onResult?: (result: Result) => void,
  showsToast = true,
): () => void {
  const endings = [
    hearShell('global-copy-number-hotkey', tellKeys, 'Failed to send global copy number experiment'),
    hearShell(
      'global-copy-number-hotkey-result',
      result => {
        onResult?.(result)
        if (showsToast) showResult(result)
      },
      'Failed to show global copy number toast',
    ),
  ]
  tellKeys()
  return () => {
    for (const end of endings) end()
  }
}

let informedShell: WindowBridge | undefined

/** Once for each page: of keys that are taken the shell would complain again. */
function tellKeys(): void {
  const shell = getBridge()
  if (shell === informedShell) return
  informedShell = shell
  shell?.send('global-copy-number-hotkey', JSON.stringify(readLocalStorageValue(StorageKey.Experiments, {})))
}

function showResult(result: Result): void {
  if (result === 'success') showSuccessToast({ message: appI18n.t('global.toast.globalPhoneHotKeySuccess') })
  else showErrorToast({ message: appI18n.t('global.toast.globalPhoneHotKeyError') })
}
