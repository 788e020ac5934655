import { useEffect, useEffectEvent } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { useUserSession } from '@/core/session/use-user-state'
import { readPendingSwitch } from './pending-pbx-switch'
import { executePbxSwitch } from './switch-pbx'

/** Draws nothing: carries out the switch that a navigation has brought, once. */
export function PendingPbxSwitchHandler() {
  const location = useLocation()
  const navigate = useNavigate()
  const pbxId = useUserSession(session => session.pbx?.id)
  const arrive = useEffectEvent(({ pathname, search, hash, state }: typeof location) => {
    const pending = readPendingSwitch(state)
    if (!pending) return
    navigate({ pathname, search, hash }, { replace: true, state: pending.rest })
    if (pending.pbx.id !== pbxId) void executePbxSwitch(pending.pbx)
  })
  useEffect(() => arrive(location), [location])
  return null
}
