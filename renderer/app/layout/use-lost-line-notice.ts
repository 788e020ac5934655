import { useAtom } from 'jotai'
import { useEffect } from 'react'
import { appToaster } from '@/core/announcements/toasts'
import { lostLineAtom } from '@/core/session/load-session'
import { appI18n } from '@/core/texts/app-i18n'

/** Shows that an administrator has taken the user's selected line away, until the user closes the message. */
export function useLostLineNotice(): void {
  const [line, setLine] = useAtom(lostLineAtom)
  useEffect(() => {
    if (!line) return
    setLine(undefined)
    appToaster.create({
      type: 'warning',
      title: appI18n.t('global.toast.lineLost', { extensionName: line.name }),
      duration: Number.POSITIVE_INFINITY,
      closable: true,
    })
  }, [line, setLine])
}
