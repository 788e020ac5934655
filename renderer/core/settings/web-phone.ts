import { atom } from 'jotai'
import { userSessionDataAtom } from '../session/user-session-record'
import { appSettingsAtom } from './stored-settings'

/** The web phone is on, and the user has a line for it. */
export const canUseWebPhoneAtom = atom(
  get =>
    get(appSettingsAtom).webPhone.isEnabled && get(userSessionDataAtom).currentUserExtension !== undefined,
)
