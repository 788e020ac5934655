import { useBlockNumberToggle } from '../blocked-numbers/blocked-numbers'
import { QuickActionButton } from './quick-action-button'

/** A button that blocks a number after a confirmation, or unblocks it. Hidden if the number can't be blocked. */
export function BlockNumberToggleButton({ number }: { number: string | undefined }) {
  const toggle = useBlockNumberToggle(number)
  if (toggle.isNumberBlocked) {
    return (
      <QuickActionButton
        action="unblockNumber"
        disabled={toggle.isUnblocking}
        onClick={toggle.unblockNumber}
      />
    )
  }
  if (!toggle.canBlockNumber) return null
  return (
    <QuickActionButton
      action="blockNumber"
      disabled={toggle.isBlocking}
      onClick={toggle.blockNumberWithConfirmation}
    />
  )
}
