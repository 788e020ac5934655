import { useBlockNumberToggle } from '../blocked-numbers/blocked-numbers'
import { QuickAction } from './quick-action'

/** A button that blocks a number after a confirmation, or unblocks it. Hidden if the number can't be blocked. */
export function BlockNumberAction({ number }: { number: string | undefined }) {
  const toggle = useBlockNumberToggle(number)
  if (toggle.isNumberBlocked) {
    return (
      <QuickAction action="unblockNumber" disabled={toggle.isUnblocking} onClick={toggle.unblockNumber} />
    )
  }
  if (!toggle.canBlockNumber) return null
  return (
    <QuickAction
      action="blockNumber"
      disabled={toggle.isBlocking}
      onClick={toggle.blockNumberWithConfirmation}
    />
  )
}
