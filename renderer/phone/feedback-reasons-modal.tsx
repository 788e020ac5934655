/*
 * Shows checkboxes for sound problems and writes the outcome to the log, one entry per reason.
 * Whether the dialog is open is shared modal state, so other code can open it, while the ticked
 * reasons are local. Submitting and dismissing both end in `close`, which logs, hides the dialog
 * and clears the ticks.
 */
import type { ParseKeys } from 'i18next'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { createUserLogger } from '@/core/session/use-logger'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { Checkbox } from '@/ui/fields/checkbox'
import styles from './feedback/feedback-reasons-modal.module.css'

/** The reasons by the name under which they are logged, in the order of the checkboxes. */
const REASONS = {
  call_fb_sound_delayed: 'webPhone.feedback.reason.soundDelayed',
  call_fb_couldnt_hear_others: 'webPhone.feedback.reason.couldntHearOthers',
  call_fb_echo: 'webPhone.feedback.reason.echo',
  call_fb_audio_breaking_up: 'webPhone.feedback.reason.audioBreakingUp',
  call_fb_others_couldnt_hear_me: 'webPhone.feedback.reason.othersCouldntHearMe',
  call_fb_other_audio_issue: 'webPhone.feedback.reason.otherAudioIssue',
} satisfies Record<string, ParseKeys>

const logger = createUserLogger('FeedbackReasonsModal')

/** Asks what was wrong with the sound of a call. */
export function FeedbackReasonsModal() {
  const { t } = useTranslation()
  const { open } = useModalState('feedbackModal')
  // Kept in the order of ticking, which becomes the order in the log. Unticking removes a reason
  // and ticking it again appends it: echo, delayed, then echo off and on gives delayed, echo.
  const [selectedReasons, setSelectedReasons] = useState<string[]>([])
  // `lines` are the names to log. Submitting without a tick passes an empty list, which closes the
  // dialog and logs nothing.
  const close = (lines: string[]) => {
    for (const line of lines) logger.info(line)
    setModalState('feedbackModal', { open: false })
    // Hiding the dialog doesn't reset this component's state, so without this the old ticks would
    // show up at the next opening.
    setSelectedReasons([])
  }
  // Logs the dismissal in place of the reasons, even if some are ticked.
  const dismiss = () => close(['call_fb_dismiss'])
  return (
    <ModalDialog
      open={open}
      onClose={dismiss}
      size="sm"
      title={t('webPhone.feedback.modal.header')}
      footer={
        <>
          <VantriButton variant={ButtonVariant.Default_100} onClick={dismiss}>
            {t('webPhone.feedback.modal.dismiss')}
          </VantriButton>
          <VantriButton onClick={() => close(selectedReasons)}>
            {t('webPhone.feedback.modal.submit')}
          </VantriButton>
        </>
      }
    >
      <div className={styles.reasons}>
        {Object.entries(REASONS).map(([reason, text]) => (
          <Checkbox
            key={reason}
            checked={selectedReasons.includes(reason)}
            onCheckedChange={isSelected =>
              setSelectedReasons(others => [
                ...others.filter(other => other !== reason),
                ...(isSelected ? [reason] : []),
              ])
            }
          >
            {t(text)}
          </Checkbox>
        ))}
      </div>
    </ModalDialog>
  )
}
