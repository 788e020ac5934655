import { useState } from 'react'
import { useNavigationType } from 'react-router'
import type { VoicemailRecord } from '@/core/service/voicemails'

const TO_TOP = { align: 'start', behavior: 'auto' } as const

/**
 * Where the list goes to show the voicemail that a link has named, once, also a link from a call. Whoever presses a row
 * has it in view already.
 */
export function useLinkedRow(
  voicemails: readonly VoicemailRecord[] | undefined,
  chosenId: number | undefined,
) {
  const [firstId] = useState(chosenId)
  const [shown, setShown] = useState<{
    id: number | undefined
    row: { index: number; options: typeof TO_TOP } | undefined
  }>({ id: undefined, row: undefined })
  const isOpenedForIt = shown.id === undefined && chosenId === firstId
  const isPressed = useNavigationType() === 'PUSH' && !isOpenedForIt
  const index = voicemails?.findIndex(({ id }) => id === chosenId) ?? -1
  if (index >= 0 && shown.id !== chosenId) {
    setShown({ id: chosenId, row: isPressed ? undefined : { index, options: TO_TOP } })
  }
  return shown.row
}
