import { useState } from 'react'
import { useNavigationType } from 'react-router'
import type { VoicemailRecord } from '@/core/service/voicemails'

const SCROLL_TO_TOP = { align: 'start', behavior: 'auto' } as const

/**
 * Returns the row to scroll to after a link has opened a voicemail. Returns undefined if the user clicked the row,
 * since it is then visible.
 */
export function useLinkedVoicemailScrollIndex(
  voicemails: readonly VoicemailRecord[] | undefined,
  selectedId: number | undefined,
) {
  const [firstId] = useState(selectedId)
  const [handled, setHandled] = useState<{
    id: number | undefined
    row: { index: number; options: typeof SCROLL_TO_TOP } | undefined
  }>({ id: undefined, row: undefined })
  const isInitialSelection = handled.id === undefined && selectedId === firstId
  const isClicked = useNavigationType() === 'PUSH' && !isInitialSelection
  const index = voicemails?.findIndex(({ id }) => id === selectedId) ?? -1
  if (index >= 0 && handled.id !== selectedId) {
    setHandled({ id: selectedId, row: isClicked ? undefined : { index, options: SCROLL_TO_TOP } })
  }
  return handled.row
}
