import { Pause } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { CallStatus } from '@/core/settings/call-status'
import type { CallGroup } from '@/telephony/calls/conversation'
import { phoneActions } from '@/telephony/phone/phone-actions'
import { CallBadge } from './call-badge'
import { CardButton, EndButton, MuteButton } from './call-buttons'
import { CardFrame } from './card-frame'

interface CompactCallCardProps {
  conference: CallGroup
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
    <CardFrame
      isCollapsed={isCollapsed}
      isActive={!isOnHold}
      text={party}
      badge={<CallBadge {...{ call, party, isCollapsed }} onPress={() => navigate(AppRoute.WEB_PHONE)} />}
      controls={
        <>
          <EndButton onClick={phoneActions.endConferenceCall} />
          <MuteButton isActive={isMuted} onClick={phoneActions.toggleMuteConference} />
          <CardButton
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
