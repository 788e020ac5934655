// The user's settings on this computer, in groups. The desktop shell reads `popup.position` from the same stored entry.
import { getDefaultStore } from 'jotai'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { readLocalStorageValue, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { createStoredAtom } from '@/core/storage/stored-atom'
import {
  createStoredObjectParser,
  createStoredRecordParser,
  parseStoredString,
} from '@/core/storage/stored-value-parsers'
import type { WindowAnchor } from '../../../bridge/popup-window'
import { type CallPopupSettings, callPopupSettingsAtom } from './call-popup'

/** The phone that click-to-call uses: the desk phone or the web phone. */
export const ClickToCallMode = { CLICK_TO_CALL: 'ClickToCall', WEBPHONE: 'Webphone' } as const
export type ClickToCallMode = (typeof ClickToCallMode)[keyof typeof ClickToCallMode]

export const Ringtone = { DEFAULT: 'default', SILENT: 'silent' } as const
export type Ringtone = (typeof Ringtone)[keyof typeof Ringtone]

export interface AppSettings {
  clickToCall: {
    /** Whether the desk phone automatically answers click-to-call calls. */
    shouldAutoAnswer: boolean
    clickToCallMode: ClickToCallMode
  }
  webPhone: {
    isEnabled: boolean
    /**
     * Undefined: off. Null: on indefinitely. Otherwise the end time in ISO 8601. Use `isBeforeDoNotDisturbEnd` to check it.
     */
    doNotDisturbTimestamp?: string | null | undefined
    ringtone: Ringtone
    /** Shown as "Respond with Busy to Second Call". If true, a second call is rejected as busy. */
    hasCallWaiting: boolean
    allowClickToCallIncoming: boolean
    enableCallerIdSelection: boolean
  }
  notifications: { hasNewTextSound: boolean }
  callCenter: {
    isEnabled: boolean
    /** Whether the last attempt to leave the queues is pending or has failed. Logging out of the app repeats it. */
    mayStillBeInQueue: boolean
  }
  fax: { includeCoverPage: boolean }
  /** The position of the popup on the screen. Users can select one of the four corners. */
  popup: { position: WindowAnchor }
  /** Defaults to the language of the browser. */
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
  callCenter: { isEnabled: false, mayStillBeInQueue: false },
  fax: { includeCoverPage: false },
  popup: { position: 'topRight' },
  language: {},
}

/** Validates the settings without a default value, which can be in any group. */
const parseGroup = createStoredObjectParser<Partial<AppSettings['webPhone'] & AppSettings['language']>>(
  {},
  {
    doNotDisturbTimestamp: stored => (stored === null ? null : parseStoredString(stored)),
    preferredLanguage: parseStoredString,
  },
)

/** The settings for event handlers. Components should use `useAppSetting`. */
export const appSettingsAtom = createStoredAtom<AppSettings>(
  StorageKey.AppSettings,
  DEFAULT_SETTINGS,
  completeSettings,
)

/** The settings of users who have signed in on this computer before, except the last one, whose settings are in use. */
interface SettingsOfUsers {
  lastUserId?: string
  settings?: Record<string, AppSettings>
  callPopups?: Record<string, CallPopupSettings>
}

const parseSettingsOfUsers = createStoredObjectParser<SettingsOfUsers>(
  {},
  {
    lastUserId: parseStoredString,
    settings: createStoredRecordParser(completeSettings),
    callPopups: createStoredRecordParser(createStoredObjectParser<CallPopupSettings>({})),
  },
)

/**
 * Loads the settings of a user who signs in, or the defaults, and stores those of the last user. If it is unknown whose
 * the current settings are, the user keeps them.
 */
export function switchSettingsToUser(userId: string): void {
  const store = getDefaultStore()
  const {
    lastUserId,
    settings = {},
    callPopups = {},
  } = readLocalStorageValue(StorageKey.SettingsOfUsers, {}, parseSettingsOfUsers)
  if (lastUserId === userId) return
  if (lastUserId !== undefined) {
    settings[lastUserId] = store.get(appSettingsAtom)
    store.set(appSettingsAtom, settings[userId] ?? DEFAULT_SETTINGS)
    callPopups[lastUserId] = store.get(callPopupSettingsAtom)
    store.set(callPopupSettingsAtom, callPopups[userId] ?? {})
  }
  writeLocalStorageValue(StorageKey.SettingsOfUsers, { lastUserId: userId, settings, callPopups })
}

/**
 * Returns the value of a setting or of a group of settings, without a setter: `changeAppSettings` changes them. The
 * component renders again only when the value changes.
 */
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
 * Adds missing settings with their default values, and keeps unknown ones of a newer version. The order of fields stays
 * the same. Otherwise, two open versions of the app would overwrite each other's entry forever.
 */
function completeSettings(stored: unknown): AppSettings | undefined {
  const settings = createStoredObjectParser<Partial<AppSettings>>({})(stored)
  if (!settings) return undefined
  const groups = Object.entries(DEFAULT_SETTINGS).map(([group, defaults]) => {
    const storedGroup = parseGroup(Reflect.get(settings, group)) ?? {}
    const isUsable = ([name, value]: [string, unknown]) =>
      typeof Reflect.get(storedGroup, name) === typeof value
    const missing = Object.entries(defaults).filter(field => !isUsable(field))
    return [group, { ...storedGroup, ...Object.fromEntries(missing) }]
  })
  return { ...settings, ...DEFAULT_SETTINGS, ...Object.fromEntries(groups) }
}
