import { useLocation, useNavigate } from 'react-router'
import type { PbxSummary } from '@/core/service/pbxes'
import { cancelPbxSwitch } from '@/core/session/load-session'
import { createUserLogger } from '@/core/session/use-logger'
import { useUserSession } from '@/core/session/use-user-session'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { getPathAfterPbxSwitch, getQueryStringAfterPbxSwitch } from './path-after-pbx-switch'
import { createPbxSwitchNavigationState } from './pending-pbx-switch'
import { showCallInProgressModalIfOnCall } from './switch-pbx'

const SWITCH_PBX_CONFIRM_KEY = 'switch-pbx'

const logger = createUserLogger('usePbxSwitcher')

/**
 * Returns the current PBX, and a handler that switches to another after a confirmation. `onAfterSwitchInitiated` must
 * close the component that offers the PBXs.
 */
export function usePbxSwitcher(onAfterSwitchInitiated: () => void) {
  const navigate = useNavigate()
  const { pathname, search } = useLocation()
  const currentPbx = useUserSession(session => session.pbx)

  const switchTo = (pbx: PbxSummary) => {
    // Leaves the page before switching, because the user may want to stay for its unsaved changes.
    const start = getPathAfterPbxSwitch(pathname)
    navigate(
      { pathname: start, search: getQueryStringAfterPbxSwitch(start, search) },
      { replace: start === pathname, state: createPbxSwitchNavigationState(pbx) },
    )
  }
  const handleSelect = async (pbx: PbxSummary) => {
    // Closes the list first, so that it doesn't cover the confirmation and the focus returns to its button.
    onAfterSwitchInitiated()
    if (pbx.id === currentPbx?.id) return cancelPbxSwitch(pbx.id)
    logger.info(`Attempting to switch to pbx ${pbx.id}`)
    if (await showCallInProgressModalIfOnCall()) return
    openConfirmationDialog({
      getTexts: t => ({
        title: t('profileSettings.switchPbxConfirmation.title'),
        message: t('profileSettings.switchPbxConfirmation.message', { pbxName: currentPbx?.name }),
        confirmText: t('profileSettings.switchPbxConfirmation.confirmText'),
        cancelText: t('profileSettings.switchPbxConfirmation.cancelText'),
      }),
      dontShowAgainKey: SWITCH_PBX_CONFIRM_KEY,
      onConfirm: () => switchTo(pbx),
    })
  }
  return { currentPbx, handleSelect }
}
