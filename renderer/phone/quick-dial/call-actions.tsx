import { Phone, PhoneForwarded, Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { isSamePhoneNumber } from '@/core/formats/phone-numbers'
import { QuickDialIconButton } from './quick-dial-row'
import { useCurrentCallActions } from './use-current-call-actions'

interface CallActionsProps {
  name: string
  /** The presence, if known. */
  status?: string
  onCall: () => void
  /** The number to which the current call can be transferred. */
  transferTarget?: string
  /** Whether `onCall` calls an emergency number, which is possible during any number of calls. */
  isEmergency?: boolean
}

/** Shows the button that starts a call. During a call, a second button transfers it. */
export function QuickDialCallButtons({
  name,
  status,
  onCall,
  transferTarget,
  isEmergency,
}: CallActionsProps) {
  const { t } = useTranslation()
  const { hasCall, canTransfer, remoteNumber, isAtCallLimit, transfer } = useCurrentCallActions()
  const getLabels = (action: 'startCall' | 'newCall' | 'transferCall') => ({
    tooltip: t(`quickDialListItem.tooltip.${action}`),
    ariaLabel: status
      ? t(`quickDialListItem.ariaLabel.${action}WithStatus`, { name, status })
      : t(`quickDialListItem.ariaLabel.${action}`, { name }),
  })
  if (!hasCall) return <QuickDialIconButton icon={Phone} {...getLabels('startCall')} onClick={onCall} />
  return (
    <>
      {transferTarget && (
        <QuickDialIconButton
          icon={PhoneForwarded}
          {...getLabels('transferCall')}
          disabled={!canTransfer || isSamePhoneNumber(transferTarget, remoteNumber)}
          onClick={() => transfer(transferTarget)}
        />
      )}
      <QuickDialIconButton
        icon={Plus}
        {...getLabels('newCall')}
        isMinor
        disabled={isAtCallLimit && !isEmergency}
        onClick={onCall}
      />
    </>
  )
}
