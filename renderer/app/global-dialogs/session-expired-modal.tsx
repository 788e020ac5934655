import { Dialog } from '@ark-ui/react/dialog'
import { useAtomValue } from 'jotai'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { adoptStoredTokens } from '@/core/session/auth-state'
import {
  registerSessionExpiredDialog,
  sessionExpiredAtom,
  setSessionExpired,
} from '@/core/session/session-expiry'
import { useAuthentication } from '@/core/session/use-authentication'
import { useAtomSlice } from '@/core/storage/atom-slice'
import { watchLocalStorageInOtherTabs } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { logOutAfterCallConfirmation } from '@/settings/log-out'
import { callListAtom } from '@/telephony/calls/call-list'
import { isSoftphoneCall } from '@/telephony/calls/call-rules'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'

/**
 * Covers the page after the session expired, until the user signs in again here or in another tab. Softphone calls need
 * no session, so the dialog waits for their end.
 */
export function SessionExpiredModal() {
  const { t } = useTranslation()
  const isExpired = useAtomValue(sessionExpiredAtom)
  const isOnPhone = useAtomSlice(callListAtom, calls => [...calls.values()].some(isSoftphoneCall))
  const { isUserLoggedIn, logout } = useAuthentication()
  useEffect(registerSessionExpiredDialog, [])
  useEffect(() => {
    if (!isExpired) return
    return watchLocalStorageInOtherTabs(StorageKey.AuthData, () => {
      if (adoptStoredTokens()) setSessionExpired(false)
    })
  }, [isExpired])
  return (
    <ModalDialog
      open={isExpired && !isOnPhone}
      role="alertdialog"
      size="sm"
      closeButton={false}
      closeDisabled
      title={t('sessionExpiredModal.title')}
      footer={
        <VantriButton
          // The dialog may open while the user types. Enter must not reload the page and discard a form.
          data-no-autofocus
          onClick={() => (isUserLoggedIn ? logOutAfterCallConfirmation(logout) : location.reload())}
        >
          {t('sessionExpiredModal.signInAgain')}
        </VantriButton>
      }
    >
      <Dialog.Description>{t('sessionExpiredModal.message')}</Dialog.Description>
    </ModalDialog>
  )
}
