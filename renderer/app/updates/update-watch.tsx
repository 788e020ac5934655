// Watches the updates of the desktop app while its main window is open. Shows the screen for a required update once
// there is no call and no unsaved work.
import '@/core/texts/all-texts'
import { useAtomValue } from 'jotai'
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { getShellBridge } from '@/core/platform/platform'
import { hasUnsavedWorkAtom } from '@/core/session/unsaved-work'
import { useAppUpdateState } from '@/core/updates/update-state'
import { watchAppUpdates } from '@/core/updates/update-watch'
import { hasCallsAtom } from '@/telephony/calls/call-list'
import { useDesktopAppName } from '@/ui/branding/use-partner-branding'
import { RequiredUpdateScreen } from './required-update-screen'
import { useRequiredUpdateTracking } from './required-update-tracking'

interface UpdateWatchProps {
  /**
   * Whether the app is unmounted. The screen for the update waits for that, because a page of the app could
   * otherwise keep the focus.
   */
  isClosed: boolean
  onClosedChange: (isClosed: boolean) => void
}

/** Renders the screen for a required update once the app is unmounted, and nothing until then. */
export function AppUpdateWatcher({ isClosed, onClosedChange }: UpdateWatchProps): ReactNode {
  const { t } = useTranslation()
  const appName = useDesktopAppName()
  const requirement = useAppUpdateState(state => state.requirement)
  const hasCalls = useAtomValue(hasCallsAtom)
  const hasUnsavedWork = useAtomValue(hasUnsavedWorkAtom)
  const mustClose = requirement?.level === 'required' && !hasCalls && !hasUnsavedWork
  useEffect(watchAppUpdates, [])
  useRequiredUpdateTracking(requirement, isClosed)
  const resetPhoneState = useEffectEvent(() => {
    const bridge = getShellBridge()
    if (!bridge) return
    // The popup shows the calls of this page, which can't update them after the app was removed.
    bridge.sharedVariables.setValue('CallList', [])
    bridge.sharedVariables.setValue('ActiveCallUuid', null)
    bridge.sharedVariables.setValue('PendingInvitationUuid', null)
    bridge.sharedVariables.setValue('SipConnected', false)
    bridge.send('hide-popup-window')
    bridge.updates.alertRequired({
      title: t('updateRequirement.alertTitle', { appName }),
      body: t('updateRequirement.alertBody'),
    })
  })
  // A layout effect, so that the app and this screen are never visible together.
  useLayoutEffect(() => onClosedChange(mustClose), [mustClose, onClosedChange])
  useEffect(() => {
    if (isClosed) resetPhoneState()
  }, [isClosed])
  return isClosed && requirement && <RequiredUpdateScreen requirement={requirement} />
}
