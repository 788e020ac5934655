import { atom } from 'jotai'
import { userSessionDataAtom } from '../session/user-session-record'
import { appSettingsAtom } from './stored-settings'

/** Whether the web phone is enabled and the user has selected a line for it. */
export const isWebPhoneSetUpAtom = atom(
  get =>
    get(appSettingsAtom).webPhone.isEnabled && get(userSessionDataAtom).currentUserExtension !== undefined,
)
