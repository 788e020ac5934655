/*
 * Renders one speed dial, which can be called but, having no `transferTarget`, not be transferred
 * to.
 */
import { isEmergencyNumber } from '@/core/formats/phone-numbers'
import { useStartCall } from '../out-of-call/use-start-call'
import { QuickDialCallButtons } from './call-actions'
import { QuickDialRow } from './quick-dial-row'

export interface SpeedDial {
  id: number
  label: string
  /** The number as the user typed it. */
  number: string
}

export function SpeedDialRow({ speedDial: { label, number } }: { speedDial: SpeedDial }) {
  const startCall = useStartCall()
  // With a label, the number moves to the detail line. Without one, the number is the name and
  // `label && number` is empty, so no detail line appears.
  const name = label || number
  return (
    <QuickDialRow name={name} detail={label && number}>
      <QuickDialCallButtons
        name={name}
        isEmergency={isEmergencyNumber(number)}
        onCall={() => startCall(number)}
      />
    </QuickDialRow>
  )
}
