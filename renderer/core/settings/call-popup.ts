// Settings of the call popup, a small window of the desktop app for incoming and active calls. Always off in a browser.
import { atom, getDefaultStore } from 'jotai'
import { RESET } from 'jotai/utils'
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

type PatientInfoButtonBehavior = 'deeplink-only' | 'answer-then-deeplink'

export interface CallPopupSettings {
  callPop?: CallPopSetting
  patientInfoButton?: PatientInfoButtonBehavior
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
export const patientInfoButtonBehaviorAtom = createStoredAtom<PatientInfoButtonBehavior>(
  StorageKey.PatientInfoButtonBehavior,
  'deeplink-only',
  createStoredEnumParser('deeplink-only', 'answer-then-deeplink'),
)

/** The settings of the popup, which each user of this computer has separately. Missing ones are reset to their defaults. */
export const callPopupSettingsAtom = atom(
  (get): CallPopupSettings => ({
    callPop: get(callPopSettingAtom),
    patientInfoButton: get(patientInfoButtonBehaviorAtom),
  }),
  (_get, set, settings: CallPopupSettings) => {
    const { callPop = RESET, patientInfoButton = RESET } = settings
    set(callPopSettingAtom, callPop)
    set(patientInfoButtonBehaviorAtom, patientInfoButton)
  },
)
