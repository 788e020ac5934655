// Settings of the call popup, a small window of the desktop app for incoming and active calls. Always off in a browser.
import { getDefaultStore } from 'jotai'
import { isDesktopApp } from '@/core/platform/platform'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredEnumParser,
  createStoredObjectParser,
  parseStoredBoolean,
} from '@/core/storage/stored-value-parsers'

interface CallPopSetting {
  callPopEnabled?: boolean
}

export const callPopSettingAtom = createStoredAtom<CallPopSetting>(
  StorageKey.CallPop,
  { callPopEnabled: isDesktopApp() },
  createStoredObjectParser({}, { callPopEnabled: parseStoredBoolean }),
)

/** Returns whether the desktop app shows its popup window for calls. */
export function isCallPopupEnabled(): boolean {
  return isEnabled(getDefaultStore().get(callPopSettingAtom))
}

export function useCallPopEnabled(): boolean {
  return useAtomSlice(callPopSettingAtom, isEnabled)
}

function isEnabled({ callPopEnabled = false }: CallPopSetting): boolean {
  return isDesktopApp() && callPopEnabled
}

/** Whether the popup's button for patient information also answers the call. */
export const patientInfoButtonBehaviorAtom = createStoredAtom<'deeplink-only' | 'answer-then-deeplink'>(
  StorageKey.PatientInfoButtonBehavior,
  'deeplink-only',
  createStoredEnumParser('deeplink-only', 'answer-then-deeplink'),
)
