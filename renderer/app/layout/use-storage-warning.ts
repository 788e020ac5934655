/*
 * Turns the storage layer's flag for lost changes into one error toast.
 */
import { useAtomValue } from 'jotai'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { showErrorToast } from '@/core/announcements/toasts'
import { isLosingChangesAtom } from '@/core/storage/local-storage'

const TOAST_MS = 10_000

/**
 * Kept outside the hook, so that neither a remount nor a new `t` repeats the toast. Loading the
 * page again resets it.
 */
let wasShown = false

/** Shows once per page that the browser can't store the user's changes. */
export function useStorageWarning(): void {
  const { t } = useTranslation()
  const isLosingChanges = useAtomValue(isLosingChangesAtom)
  useEffect(() => {
    if (!isLosingChanges || wasShown) return
    wasShown = true
    showErrorToast({ message: t('global.toast.changesNotStored'), duration: TOAST_MS })
  }, [isLosingChanges, t])
}
