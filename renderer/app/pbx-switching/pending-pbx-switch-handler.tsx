import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useUserSession } from '@/core/session/use-user-session'
import { closeAllModals } from '@/ui/dialog/modal-state'
import { consumePageToOpenAfterPbxSwitch } from './page-to-open-after-pbx-switch'
import { getPathAfterPbxSwitch, getQueryStringAfterPbxSwitch } from './path-after-pbx-switch'
import { readPbxSwitchNavigationState } from './pending-pbx-switch'
import { executePbxSwitch } from './switch-pbx'

/**
 * Executes the switch that a navigation has requested. Leaves the records and dialogs of the old PBX after each switch,
 * also one in another tab, and when the user goes back to them. Renders nothing.
 */
export function PendingPbxSwitchHandler() {
  const location = useLocation()
  const navigate = useNavigate()
  const pbxId = useUserSession(session => session.pbxId)
  const handleNavigation = useEffectEvent(({ pathname, search, hash, state }: typeof location) => {
    const pending = readPbxSwitchNavigationState(state)
    if (!pending) return
    navigate({ pathname, search, hash }, { replace: true, state: pending.rest })
    if (pending.pbx.id !== pbxId) void executePbxSwitch(pending.pbx)
  })
  useEffect(() => handleNavigation(location), [location])

  const lastPbxId = useRef(pbxId)
  const leaveRecord = useEffectEvent(() => {
    const start = getPathAfterPbxSwitch(location.pathname)
    navigate(
      { pathname: start, search: getQueryStringAfterPbxSwitch(start, location.search) },
      { replace: true },
    )
  })
  const handleSwitch = useEffectEvent((newPbxId: number) => {
    // The extensions, numbers and records in open dialogs belong to the old PBX.
    closeAllModals()
    const linkedPage = consumePageToOpenAfterPbxSwitch(newPbxId)
    if (linkedPage) navigate(linkedPage, { replace: true })
    else leaveRecord()
  })
  useEffect(() => {
    const isSwitch = pbxId !== undefined && lastPbxId.current !== undefined && pbxId !== lastPbxId.current
    lastPbxId.current = pbxId
    if (isSwitch) handleSwitch(pbxId)
  }, [pbxId])

  /** The id of the PBX for which each history entry was last shown, by `location.key`. */
  const pbxIds = useRef(new Map<string, number>())
  const shownKey = useRef(location.key)
  useLayoutEffect(() => {
    const isNavigation = location.key !== shownKey.current
    shownKey.current = location.key
    if (pbxId === undefined) return
    const belongsToOldPbx = (pbxIds.current.get(location.key) ?? pbxId) !== pbxId
    pbxIds.current.set(location.key, pbxId)
    if (isNavigation && belongsToOldPbx) leaveRecord()
  }, [location.key, pbxId])
  return null
}
