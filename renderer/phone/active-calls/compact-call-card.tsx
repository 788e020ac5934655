import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { CallStatus } from '@/core/settings/call-status'
import type { CombinedCallState } from '@/telephony/calls/call-or-conference'
import { useCallActions } from '@/telephony/calls/use-calls'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { CallStatusBadge } from './call-badge'
import { EndCallButton, HoldButton, MuteButton } from './call-buttons'
import { CallCardFrame } from './call-card-frame'

interface CompactCallCardProps {
  conference: CombinedCallState
  isCollapsed: boolean
}

/** Shows all calls of a conference as one card. */
export function CompactCallCard({ conference, isCollapsed }: CompactCallCardProps) {
  const navigate = useNavigate()
  const { calls, startTime, isMuted, isOnHold } = conference
  // If only some of the calls could be resumed, the button puts all of them on hold.
  const typicalCall = calls.find(call => call.isOnHold === isOnHold)
  const actions = useCallActions(typicalCall?.callUuid ?? '')
  const party = `${calls.length} Participants`
  const call = {
    callSource: 'softphone',
    status: CallStatus.CONNECTED,
    isOnHold,
    ...(startTime && { answeredAt: startTime }),
  } as const
  return (
    <CallCardFrame
      isCollapsed={isCollapsed}
      isActive={!isOnHold}
      lines={[party]}
      badge={
        <CallStatusBadge {...{ call, party, isCollapsed }} onClick={() => navigate(AppRoute.WEB_PHONE)} />
      }
      controls={
        <>
          <EndCallButton onClick={phoneActions.endConferenceCall} />
          <MuteButton isActive={isMuted} onClick={phoneActions.toggleMuteConference} />
          <HoldButton actions={actions} onClick={phoneActions.toggleHoldConference} />
        </>
      }
    />
  )
}
