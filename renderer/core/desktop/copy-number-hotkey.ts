// The keys that dial the number which was copied in any other program.
import { atom, getDefaultStore } from 'jotai'
import { showErrorToast, showSuccessToast } from '@/core/page/toasts'
import { getBridge } from '@/core/platform/platform'
import { type Experiments, experimentsAtom } from '@/core/settings/experiments'
import { readLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { asObject } from '@/core/storage/stored-shapes'
import { appI18n } from '@/core/texts/app-i18n'
import type { ShellValues } from '../../../bridge/all-messages'
import type { WindowBridge } from '../../../bridge/window-bridge'
import { hearShell } from './shell-link'

const store = getDefaultStore()

type Result = ShellValues<'global-copy-number-hotkey-result'>[0]

/** Another program had the kept keys when the app started: they are the user's choice, and do nothing. */
export const isHotkeyRefusedAtom = atom(false)

/** Who waits for the shell's answer, in the order in which they asked. */
const waiting: ((result: Result) => void)[] = []

/**
 * Tells the shell which keys they are, and the user whether the system lets the app have them. The shell asks once
 * after each load of the page: by then nobody may have signed in, so it is told unasked.
 */
export function initGetCopyNumberHotKeyResultListener(): () => void {
  const endings = [
    hearShell('global-copy-number-hotkey', tellKeys, 'Failed to send global copy number experiment'),
    hearShell('global-copy-number-hotkey-result', takeResult, 'Failed to show global copy number toast'),
  ]
  tellKeys()
  return () => {
    waiting.length = 0
    for (const end of endings) end()
  }
}

/** Keeps the keys and lets go of the earlier ones, once the system lets the app have them. */
export async function claimHotkey(keyCombo: string): Promise<void> {
  const answer = new Promise<Result>(resolve => waiting.push(resolve))
  getBridge()?.send('set-copy-number-hotkey', keyCombo)
  if ((await answer) !== 'success') return
  const earlier = keepHotkey({ enabled: true, keyCombo })
  store.set(isHotkeyRefusedAtom, false)
  if (earlier && earlier !== keyCombo) getBridge()?.send('remove-copy-number-hotkey', earlier)
}

/** Without keys to keep, none are known any more. */
export function releaseHotkey(keyCombo?: string): void {
  const earlier = keepHotkey(keyCombo ? { enabled: false, keyCombo } : { enabled: false })
  if (earlier) getBridge()?.send('remove-copy-number-hotkey', earlier)
}

/** Gives the keys that were kept until now. */
function keepHotkey(globalPhoneCapture: Experiments['globalPhoneCapture']): string | undefined {
  const { keyCombo } = store.get(experimentsAtom).globalPhoneCapture
  store.set(experimentsAtom, experiments => ({ ...experiments, globalPhoneCapture }))
  return keyCombo
}

function takeResult(result: Result): void {
  const tell = waiting.shift()
  if (tell) tell(result)
  else if (result === 'error') store.set(isHotkeyRefusedAtom, true)
  showResult(result)
}

let informedShell: WindowBridge | undefined

/** Once for each page: of keys that are taken the shell would complain again. */
function tellKeys(): void {
  const shell = getBridge()
  if (shell === informedShell) return
  informedShell = shell
  const experiments = readLocalStorageValue(StorageKey.Experiments, {}, asObject({}))
  shell?.send('global-copy-number-hotkey', JSON.stringify(experiments))
}

function showResult(result: Result): void {
  if (result === 'success') showSuccessToast({ message: appI18n.t('global.toast.globalPhoneHotKeySuccess') })
  else showErrorToast({ message: appI18n.t('global.toast.globalPhoneHotKeyError') })
}
