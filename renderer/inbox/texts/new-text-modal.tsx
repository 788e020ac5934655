import { useState } from 'react'
import { useUserSession } from '@/core/session/use-user-state'
import { setModalState, type TextDraft, useModalState } from '@/ui/dialog/modal-state'
import { NewTextDialog } from './new-text/new-text-dialog'

/** Writes to anybody from any screen. */
export function NewTextModal() {
  const pbxId = useUserSession(session => session.pbxId ?? 0)
  const state = useModalState('messagingModal')
  const [laidAside, setLaidAside] = useState<{ pbxId: number; draft: TextDraft }>()
  // What it was opened with last, also while it closes; nothing of the text before is left in the next one.
  const [opening, setOpening] = useState({ id: 0, state, draft: state.draft })
  if (state.open && state !== opening.state) {
    const isForAnybody = !state.number && !state.draft
    const draft = isForAnybody && laidAside?.pbxId === pbxId ? laidAside.draft : state.draft
    setOpening({ id: opening.id + 1, state, draft })
    setLaidAside(undefined)
  }
  return (
    <NewTextDialog
      key={`${pbxId} ${opening.id}`}
      pbxId={pbxId}
      isOpen={state.open}
      number={opening.state.number}
      draft={opening.draft}
      onClose={() => setModalState('messagingModal', { open: false })}
      onLayAside={draft => setLaidAside({ pbxId, draft })}
    />
  )
}
