import type { TFunction } from 'i18next'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { AppRoute } from '@/core/page/app-route'
import { CallStatus } from '@/core/settings/call-status'
import type { CallOrConference } from '@/telephony/calls/call-or-conference'
import { isSoftphoneCall } from '@/telephony/calls/call-rules'
import { useCallActions } from '@/telephony/calls/use-calls'
import { phoneActions } from '@/telephony/phone/phone-actions'
import RINGBACK_TONE_URL from '../../../assets/ringbacktone.wav'
import type { PhoneCall } from '../../../bridge/calls'
import { getCallerIdentity } from '../caller-identity'
import { SoundWhileMounted } from '../sound-while-mounted'
import { CallStatusBadge } from './call-badge'
import { CallButtons } from './call-buttons'
import { CallCardFrame } from './call-card-frame'

interface CallCardProps {
  call: PhoneCall
  /** What the user is talking on: one call, or several in a conference. */
  callOrConference: CallOrConference | undefined
  isCollapsed: boolean
}

/** Shows the remote party, the status and the buttons of one call. */
export function CallCard({ call, callOrConference, isCollapsed }: CallCardProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const actions = useCallActions(call.callUuid)
  const isActive = call.callUuid === callOrConference?.activeCall.callUuid
  const lines = call.isPageOrIntercom ? [t('popup.callItem.pageIntercom')] : getCallerLines(call, t)
  const handleClick = () => {
    const canResume = actions.includes('resume') || actions.includes('switch')
    if (canResume && !isActive) void phoneActions.switchCall(call.callUuid)
    else navigate(AppRoute.WEB_PHONE)
  }
  return (
    <CallCardFrame
      isCollapsed={isCollapsed}
      isActive={isActive}
      lines={lines}
      badge={<CallStatusBadge {...{ call, isCollapsed }} party={lines.join(', ')} onClick={handleClick} />}
      controls={isSoftphoneCall(call) && <CallButtons {...{ call, actions }} />}
    >
      {isActive && call.status === CallStatus.RINGING && !call.hasEarlyMedia && (
        <SoundWhileMounted id="ringback" url={RINGBACK_TONE_URL} />
      )}
    </CallCardFrame>
  )
}

/** Returns the name, if there is one, and the number. The name isn't enough, because many callers share the same one. */
function getCallerLines(call: PhoneCall, t: TFunction): string[] {
  const { name } = getCallerIdentity(call)
  const number = formatPhoneNumber(getCallerIdentity(call, true).number) || t('calls.detail.unknownNumber')
  // For a caller without a name, the PBX may repeat the number.
  return name && formatPhoneNumber(name) !== number ? [name, number] : [number]
}
