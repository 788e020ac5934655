import { useRef, useState } from 'react'
import { useNavigate, useParams, useSearchParams } from 'react-router'
import { useKeyPress } from '@/core/keyboard/key-press'
import { isPlainEscape } from '@/core/keyboard/key-target'
import { AppRoute } from '@/core/page/app-route'
import { useBreakpoint } from '@/core/page/window-size'
import { useUserSession } from '@/core/session/use-user-session'
import { findSelectedRowControl } from '@/ui/list/neighbor-focus'
import { CallDetails } from './call-details/call-details'
import { CallDetailsFrame } from './call-details/details-frame'
import { getCallSearchParams, RECORDING_POSITION_PARAMETER } from './calls/search/call-search'

/** The breakpoints at which a list and a call don't fit side by side. */
const NARROW_BREAKPOINTS = ['xs', 'sm', 'md']

/** Shows the call whose id is in the URL beside the list of calls, or in a dialog if there isn't enough room. */
export function CallDetailsRoute() {
  const pbxId = useUserSession(session => session.pbxId)
  const callId = Number(useParams().callId)
  const [params] = useSearchParams()
  const navigate = useNavigate()
  const breakpoint = useBreakpoint()
  const [isExpanded, setIsExpanded] = useState(false)
  const isModal = NARROW_BREAKPOINTS.includes(breakpoint) || isExpanded
  const selectedRow = useRef<HTMLElement>(null)
  const close = () => {
    selectedRow.current = findSelectedRowControl()
    navigate({ pathname: AppRoute.CALLS, search: getCallSearchParams(params).toString() })
    selectedRow.current?.focus({ preventScroll: true })
  }
  useKeyPress({ filter: isPlainEscape, onPress: close })
  if (pbxId === undefined) return null
  return (
    <CallDetailsFrame isModal={isModal} onClose={close} finalFocusEl={() => selectedRow.current}>
      <CallDetails
        key={callId}
        {...{ pbxId, callId, isModal }}
        requestedTimestamp={parsePosition(params.get(RECORDING_POSITION_PARAMETER))}
        onClose={close}
        onExpand={() => setIsExpanded(true)}
      />
    </CallDetailsFrame>
  )
}

function parsePosition(text: string | null): number | undefined {
  const position = Number(text ?? Number.NaN)
  return position >= 0 ? position : undefined
}
