// The user's own choices on this machine, in groups. The shell reads `popup.position` from the same entry.
import { getDefaultStore } from 'jotai'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { StorageKey } from '@/core/storage/storage-keys'
import { storedAtom } from '@/core/storage/stored-atom'
import { asObject, asText } from '@/core/storage/stored-shapes'

/** The phone that places the calls started from other screens. */
export const ClickToCallMode = { CLICK_TO_CALL: 'ClickToCall', WEBPHONE: 'Webphone' } as const
export type ClickToCallMode = (typeof ClickToCallMode)[keyof typeof ClickToCallMode]

export const Ringtone = { DEFAULT: 'default', SILENT: 'silent' } as const
export type Ringtone = (typeof Ringtone)[keyof typeof Ringtone]

export interface AppSettings {
  clickToCall: {
    /** The desk phone answers click-to-call calls by itself. */
    shouldAutoAnswer: boolean
    clickToCallMode: ClickToCallMode
  }
  webPhone: {
    isEnabled: boolean
    /** Off when absent, without end when null, else on until this instant (ISO 8601): ask `isDoNotDisturbOn`. */
    doNotDisturbTimestamp?: string | null | undefined
    ringtone: Ringtone
    /** Shown as "Respond with Busy to Second Call": when on, a second call is answered busy. */
    hasCallWaiting: boolean
    allowClickToCallIncoming: boolean
    enableCallerIdSelection: boolean
  }
  notifications: { hasNewTextSound: boolean }
  callCenter: { isEnabled: boolean }
  fax: { includeCoverPage: boolean }
  /** The corner of the screen in which calls pop up: `topLeft`, `topRight`, `bottomLeft`, `bottomRight`. */
  popup: { position: string }
  /** Absent: the language of the browser. */
  language: { preferredLanguage?: string | undefined }
}

const DEFAULT_SETTINGS: AppSettings = {
  clickToCall: { shouldAutoAnswer: false, clickToCallMode: ClickToCallMode.WEBPHONE },
  webPhone: {
    isEnabled: false,
    ringtone: Ringtone.DEFAULT,
    hasCallWaiting: true,
    allowClickToCallIncoming: true,
    enableCallerIdSelection: false,
  },
  notifications: { hasNewTextSound: true },
  callCenter: { isEnabled: false },
  fax: { includeCoverPage: false },
  popup: { position: 'topRight' },
  language: {},
}

/** The settings without a default; every group has fields of its own. */
const asGroup = asObject<Partial<AppSettings['webPhone'] & AppSettings['language']>>(
  {},
  {
    doNotDisturbTimestamp: stored => (stored === null ? null : asText(stored)),
    preferredLanguage: asText,
  },
)

/** For whoever acts on an event; components take `useAppSetting`. */
export const appSettingsAtom = storedAtom<AppSettings>(
  StorageKey.AppSettings,
  DEFAULT_SETTINGS,
  completeSettings,
)

/** One setting, or one group of them. The component is drawn again only when that changes. */
export function useAppSetting<Setting>(select: (settings: AppSettings) => Setting): Setting {
  return useAtomSlice(appSettingsAtom, select)
}

export function changeAppSettings<Group extends keyof AppSettings>(
  group: Group,
  fields: Partial<AppSettings[Group]>,
): void {
  getDefaultStore().set(appSettingsAtom, settings => {
    const current = settings[group]
    const isSame = Object.entries(fields).every(([name, value]) => Reflect.get(current, name) === value)
    return isSame ? settings : { ...settings, [group]: { ...current, ...fields } }
  })
}

/**
 * Adds what an earlier version did not know, and keeps what a later one does. What is there keeps its order:
 * two versions open side by side would otherwise write the entry anew for ever.
 */
function completeSettings(stored: unknown): AppSettings | undefined {
  const settings = asObject<Partial<AppSettings>>({})(stored)
  if (!settings) return undefined
  const groups = Object.entries(DEFAULT_SETTINGS).map(([group, defaults]) => {
    const known = asGroup(Reflect.get(settings, group)) ?? {}
    const isUsable = ([name, value]: [string, unknown]) => typeof Reflect.get(known, name) === typeof value
    const missing = Object.entries(defaults).filter(field => !isUsable(field))
    return [group, { ...known, ...Object.fromEntries(missing) }]
  })
  return { ...settings, ...DEFAULT_SETTINGS, ...Object.fromEntries(groups) }
}
