import { Pause } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { CallStatus } from '@/core/settings/call-status'
import type { CombinedCallState } from '@/telephony/calls/call-or-conference'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { CallStatusBadge } from './call-badge'
import { CallCardButton, EndCallButton, MuteButton } from './call-buttons'
import { CallCardFrame } from './call-card-frame'

interface CompactCallCardProps {
  conference: CombinedCallState
  isCollapsed: boolean
}

/** Shows all calls of a conference as one card. */
export function CompactCallCard({ conference, isCollapsed }: CompactCallCardProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { calls, startTime, isMuted, isOnHold } = conference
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
      text={party}
      badge={
        <CallStatusBadge {...{ call, party, isCollapsed }} onClick={() => navigate(AppRoute.WEB_PHONE)} />
      }
      controls={
        <>
          <EndCallButton onClick={phoneActions.endConferenceCall} />
          <MuteButton isActive={isMuted} onClick={phoneActions.toggleMuteConference} />
          <CallCardButton
            actionIcon={Pause}
            tooltipText={t('webPhone.tooltip.holdCall')}
            isActive={isOnHold}
            aria-pressed={isOnHold}
            onClick={phoneActions.toggleHoldConference}
          />
        </>
      }
    />
  )
}
