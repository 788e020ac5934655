import { useBlockNumberToggle } from '../blocked-numbers/blocked-numbers'
import { QuickAction } from './quick-action'

/** Blocks the number of an entry, after a question, or unblocks it; nothing for an extension. */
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
