// For tests: enables the web phone for the signed-in user. The do-not-disturb button requires it.
import { getDefaultStore } from 'jotai'
import { userSessionDataAtom } from '../session/user-session-record'
import { changeAppSettings } from './stored-settings'

export function enableWebPhoneForTest(): void {
  changeAppSettings('webPhone', { isEnabled: true })
  const line = { id: 1, uuid: 'own-uuid', number: '1001', name: 'Anna', type: 'ExtensionLine' }
  getDefaultStore().set(userSessionDataAtom, session => ({ ...session, currentUserExtension: line }))
}
