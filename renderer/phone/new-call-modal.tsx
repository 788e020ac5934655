import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { NewCallForm } from './new-call/new-call-form'

/** A dialog that starts a call from any page. */
export function NewCallModal() {
  const { t } = useTranslation()
  const state = useModalState('callModal')
  // Keeps the values during the closing animation. The new ID resets the form each time the dialog opens.
  const [opening, setOpening] = useState({ id: 0, state })
  if (state.open && state !== opening.state) setOpening({ id: opening.id + 1, state })
  const target = useRef<HTMLInputElement>(null)
  const close = () => setModalState('callModal', { open: false })
  const { callee, overrideCallMode, onCallPlaced } = opening.state
  return (
    <ModalDialog
      open={state.open}
      onClose={close}
      size="sm"
      title={t('newCallModal.header')}
      initialFocusEl={() => target.current}
    >
      <NewCallForm
        key={opening.id}
        isOpen={state.open}
        onDone={close}
        targetRef={target}
        {...{ callee, overrideCallMode, onCallPlaced }}
      />
    </ModalDialog>
  )
}
