import { useAtomValue } from 'jotai'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { Checkbox } from '@/ui/fields/checkbox'
import { ConfirmDialog } from './confirm-dialog'
import styles from './confirm-modal.module.css'
import {
  type ConfirmationDialogState,
  closeConfirmationDialog,
  confirmationDialogAtom,
  dontAskAgain,
} from './confirmation'

/** Shows the dialogs of `openConfirmationDialog`. Each window must mount it once. */
export function ConfirmModal() {
  const question = useAtomValue(confirmationDialogAtom)
  // Each question has its own dialog and initial focus. An answered one stays mounted for its closing animation.
  const [mounted, setMounted] = useState<ConfirmationDialogState[]>([])
  if (question && !mounted.includes(question)) setMounted([...mounted, question])
  return mounted.map(entry => (
    <QuestionDialog
      key={entry.id}
      question={entry}
      open={entry === question}
      onExitComplete={() => setMounted(entries => entries.filter(other => other !== entry))}
    />
  ))
}

interface QuestionDialogProps {
  question: ConfirmationDialogState
  open: boolean
  onExitComplete: () => void
}

function QuestionDialog({ question, open, onExitComplete }: QuestionDialogProps) {
  const { t } = useTranslation()
  const [willAskAgain, setWillAskAgain] = useState(true)
  const focusTarget = useRef<HTMLElement>(null)
  const { dontShowAgainKey, closeAfterConfirm = true } = question
  const { title, message, confirmText, cancelText } = question.getTexts(t)

  const confirm = () => {
    if (dontShowAgainKey && !willAskAgain) dontAskAgain(dontShowAgainKey)
    focusTarget.current = question.getFocusTargetAfterConfirm?.() ?? null
    question.onConfirm?.()
    if (closeAfterConfirm) closeConfirmationDialog(question)
  }
  const cancel = () => {
    focusTarget.current = null
    question.onCancel?.()
    closeConfirmationDialog(question)
  }
  return (
    <ConfirmDialog
      open={open}
      title={title ?? t('confirmModal.defaultTitle')}
      message={message}
      confirmLabel={confirmText}
      cancelLabel={cancelText}
      isDestructive={question.isDestructive}
      finalFocusEl={() => (focusTarget.current?.isConnected ? focusTarget.current : null)}
      onExitComplete={onExitComplete}
      onConfirm={confirm}
      onClose={cancel}
    >
      {dontShowAgainKey && (
        <Checkbox
          className={styles.dontAskAgain}
          checked={!willAskAgain}
          onCheckedChange={isChecked => setWillAskAgain(!isChecked)}
        >
          {t('confirmModal.dontAskAgain')}
        </Checkbox>
      )}
    </ConfirmDialog>
  )
}
