import { useState } from 'react'
import { useNavigationType } from 'react-router'
import type { VoicemailRecord } from '@/core/service/voicemails'

const TO_TOP = { align: 'start', behavior: 'auto' } as const

/**
 * Returns the row to scroll to after a link has opened a voicemail. A row that the user clicked is already visible.
 */
export function useLinkedVoicemailRow(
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
