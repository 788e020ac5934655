import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { appToaster } from '@/core/announcements/toasts'
import { useUserSession } from '@/core/session/use-user-session'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appI18n } from '@/core/texts/app-i18n'

/**
 * Shows that an administrator has taken the user's selected line away, until the user closes the message. Any tab may
 * notice this first, but the one that the user sees shows it.
 */
export function useLostLineNotice(): void {
  const line = useUserSession(session => session.lostLine)
  useEffect(() => {
    if (!line) return
    const showIfVisible = () => {
      if (document.hidden) return
      getDefaultStore().set(userSessionDataAtom, ({ lostLine: _, ...session }) => session)
      appToaster.create({
        type: 'warning',
        title: appI18n.t('global.toast.lineLost', { extensionName: line.name }),
        duration: Number.POSITIVE_INFINITY,
        closable: true,
      })
    }
    showIfVisible()
    document.addEventListener('visibilitychange', showIfVisible)
    return () => document.removeEventListener('visibilitychange', showIfVisible)
  }, [line])
}
