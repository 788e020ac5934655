import { useTranslation } from 'react-i18next'
import { QuickActionButton } from '@/people/quick-actions/quick-action-button'
import { DISABLED_BUTTON_ATTRIBUTES } from '@/ui/button/disabled-button'
import { IconButtonVariant } from '@/ui/button/icon-button'
import { setModalState } from '@/ui/dialog/modal-state'
import type { FollowUpStatus } from '../follow-up'

interface FollowUpActionsProps {
  number: string
  callerName: string
  canText: boolean
  /** A caller can only be answered after the call was assigned to a user. */
  isAssigned: boolean
  /** Called with the new status before the dialog for the call or text opens. */
  onFollowUp: (status: FollowUpStatus) => void
}

export function FollowUpActions({
  number,
  callerName,
  canText,
  isAssigned,
  onFollowUp,
}: FollowUpActionsProps) {
  const renderAction = (action: 'newText' | 'newCall', onClick: () => void) =>
    isAssigned ? (
      <QuickActionButton
        action={action}
        recordName={callerName}
        size="sm"
        variant={IconButtonVariant.Default_100}
        onClick={onClick}
      />
    ) : (
      <DisabledAction action={action} callerName={callerName} />
    )
  return (
    <>
      {canText &&
        renderAction('newText', () => {
          onFollowUp('returned_sms')
          setModalState('messagingModal', { open: true, number })
        })}
      {renderAction('newCall', () => {
        onFollowUp('returned_callback')
        setModalState('callModal', { open: true, callee: number })
      })}
    </>
  )
}

function DisabledAction({ action, callerName }: { action: 'newText' | 'newCall'; callerName: string }) {
  const { t } = useTranslation()
  return (
    <QuickActionButton
      {...DISABLED_BUTTON_ATTRIBUTES}
      action={action}
      size="sm"
      variant={IconButtonVariant.Greyed_Out}
      ariaLabel={t(`voicemail.tooltip.${action}`)}
      recordName={callerName}
      tooltipText={t('missedCalls.followUpStatus.assignUserFirst')}
    />
  )
}
