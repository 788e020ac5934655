import { Phone, PhoneForwarded, Plus } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { RowAction } from './quick-dial-row'
import { useQuickDialCall } from './use-call-at-hand'

interface CallActionsProps {
  name: string
  /** The presence, if known. */
  status?: string
  onCall: () => void
  /** The number to which the current call can be transferred. */
  transferTarget?: string
}

/** Shows the button that starts a call. During a call, a second button transfers it. */
export function CallActions({ name, status, onCall, transferTarget }: CallActionsProps) {
  const { t } = useTranslation()
  const { hasCall, canHandOn, isFull, transfer } = useQuickDialCall()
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
