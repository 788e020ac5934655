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
import { followLocalStorage } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'

/** Covers the page, and keeps it as it is, until the user has signed in again: here or in another tab. */
export function SessionExpiredModal() {
  const { t } = useTranslation()
  const isExpired = useAtomValue(sessionExpiredAtom)
  const { isUserLoggedIn, logout } = useAuthentication()
  useEffect(registerSessionExpiredDialog, [])
  useEffect(() => {
    if (!isExpired) return
    return followLocalStorage(StorageKey.AuthData, () => {
      if (adoptStoredTokens()) setSessionExpired(false)
    })
  }, [isExpired])
  return (
    <ModalDialog
      open={isExpired}
      role="alertdialog"
      size="sm"
      closeButton={false}
      closeDisabled
      title={t('sessionExpiredModal.title')}
      footer={
        <VantriButton onClick={() => (isUserLoggedIn ? logout() : location.reload())}>
          {t('sessionExpiredModal.signInAgain')}
        </VantriButton>
      }
    >
      <Dialog.Description>{t('sessionExpiredModal.message')}</Dialog.Description>
    </ModalDialog>
  )
}
