import { useState } from 'react'
import { useUserSession } from '@/core/session/use-user-session'
import { setModalState, type TextMessageDraft, useModalState } from '@/ui/dialog/modal-state'
import { NewTextDialog } from './new-text/new-text-dialog'

/** Sends a text to any number. It can be opened from any page. */
export function NewTextModal() {
  const pbxId = useUserSession(session => session.pbxId ?? 0)
  const state = useModalState('messagingModal')
  const [storedDraft, setStoredDraft] = useState<{ pbxId: number; draft: TextMessageDraft }>()
  // The state of the last opening, which also stays while the dialog closes. Its new id resets the form.
  const [opening, setOpening] = useState({ id: 0, state, draft: state.draft })
  if (state.open && state !== opening.state) {
    const isBlank = !state.number && !state.draft
    const restored = isBlank && storedDraft?.pbxId === pbxId ? storedDraft.draft : undefined
    setOpening({ id: opening.id + 1, state, draft: restored ?? state.draft })
    if (restored) setStoredDraft(undefined)
  }
  return (
    <NewTextDialog
      key={`${pbxId} ${opening.id}`}
      pbxId={pbxId}
      isOpen={state.open}
      number={opening.state.number}
      draft={opening.draft}
      onClose={() => setModalState('messagingModal', { open: false })}
      onStoreDraft={draft => setStoredDraft({ pbxId, draft })}
    />
  )
}
