// The keys that dial the number which was copied in any other program.
import { showErrorToast, showSuccessToast } from '@/core/page/toasts'
import { getBridge } from '@/core/platform/platform'
import { StorageKey } from '@/core/storage/storage-keys'
import { appI18n } from '@/core/texts/app-i18n'
import type { ShellValues } from '../../../shell/bridge/contract'
import { hearShell } from './shell-link'

type Result = ShellValues<'global-copy-number-hotkey-result'>[0]

/** Tells the shell which keys they are, and the user whether the system lets the app have them. */
export function initGetCopyNumberHotKeyResultListener(
  onResult?: (result: Result) => void,
  showsToast = true,
): () => void {
  const endings = [
    hearShell(
      'global-copy-number-hotkey',
      () =>
        getBridge()?.send('global-copy-number-hotkey', localStorage.getItem(StorageKey.Experiments) ?? '{}'),
      'Failed to send global copy number experiment',
    ),
    hearShell(
      'global-copy-number-hotkey-result',
      result => {
        onResult?.(result)
        if (showsToast) showResult(result)
      },
      'Failed to show global copy number toast',
    ),
  ]
  return () => {
    for (const end of endings) end()
  }
}

function showResult(result: Result): void {
  if (result === 'success') showSuccessToast({ message: appI18n.t('global.toast.globalPhoneHotKeySuccess') })
  else showErrorToast({ message: appI18n.t('global.toast.globalPhoneHotKeyError') })
}
