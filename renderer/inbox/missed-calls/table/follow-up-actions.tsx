import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import { QuickActionButton } from '@/people/quick-actions/quick-action-button'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { setModalState } from '@/ui/dialog/modal-state'
import type { FollowUpStatus } from '../follow-up'

type ActionTexts = ReturnType<typeof useFollowUpActionTexts>

/** Translates the texts of the buttons once for all rows of the table. */
export function useFollowUpActionTexts() {
  const { t } = useTranslation()
  return useMemo(
    () => ({
      newText: t('voicemail.tooltip.newText'),
      newCall: t('voicemail.tooltip.newCall'),
      assignUserFirst: t('missedCalls.followUpStatus.assignUserFirst'),
    }),
    [t],
  )
}

interface FollowUpActionsProps {
  texts: ActionTexts
  number: string
  callerName: string
  canText: boolean
  /** A caller can only be answered after the call was assigned to a user. */
  isAssigned: boolean
  /** Called with the new status once the caller is being called, or the text was sent. */
  onFollowUp: (status: FollowUpStatus) => void
}

export function FollowUpActions({
  texts,
  number,
  callerName,
  canText,
  isAssigned,
  onFollowUp,
}: FollowUpActionsProps) {
  const renderAction = (action: 'newText' | 'newCall', onClick: () => void) => (
    <QuickActionButton
      action={action}
      recordName={callerName}
      size="sm"
      ariaLabel={texts[action]}
      {...(isAssigned
        ? { variant: IconButtonVariant.Default_100, tooltipText: texts[action], onClick }
        : {
            ...DISABLED_BUTTON_ATTRIBUTES,
            variant: IconButtonVariant.Greyed_Out,
            tooltipText: texts.assignUserFirst,
          })}
    />
  )
  return (
    <>
      {canText &&
        renderAction('newText', () =>
          setModalState('messagingModal', {
            open: true,
            number,
            draft: { body: '', onSent: () => onFollowUp('returned_sms') },
          }),
        )}
      {renderAction('newCall', () =>
        setModalState('callModal', {
          open: true,
          callee: number,
          onCallPlaced: () => onFollowUp('returned_callback'),
        }),
      )}
    </>
  )
}
