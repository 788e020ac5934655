import { Phone, PhoneForwarded, Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { RowAction } from './quick-dial-row'
import { useCallAtHand } from './use-call-at-hand'

interface CallActionsProps {
  name: string
  /** Whether somebody is free, where that is known. */
  status?: string
  onCall: () => void
  /** Where the call that the user is in can be handed. */
  transferTarget?: string
}

/** Calls somebody; during a call also hands it to them. */
export function CallActions({ name, status, onCall, transferTarget }: CallActionsProps) {
  const { t } = useTranslation()
  const { hasCall, canHandOn, isFull, transfer } = useCallAtHand()
  const describe = (action: 'startCall' | 'newCall' | 'transferCall') => ({
    tooltip: t(`quickDialListItem.tooltip.${action}`),
    ariaLabel: status
      ? t(`quickDialListItem.ariaLabel.${action}WithStatus`, { name, status })
      : t(`quickDialListItem.ariaLabel.${action}`, { name }),
  })
  if (!hasCall) return <RowAction icon={Phone} {...describe('startCall')} onClick={onCall} />
  return (
    <>
      {transferTarget && (
        <RowAction
          icon={PhoneForwarded}
          {...describe('transferCall')}
          disabled={!canHandOn}
          onClick={() => transfer(transferTarget)}
        />
      )}
      <RowAction icon={Plus} {...describe('newCall')} isMinor disabled={isFull} onClick={onCall} />
    </>
  )
}
