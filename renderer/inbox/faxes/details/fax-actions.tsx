import { useNavigate } from 'react-router'
import { FaxAnalyticsEvent } from '@/core/analytics/fax-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { FaxDirection } from '@/core/formats/call-records'
import { UNDONE_BY_SECOND_CLICK } from '@/core/page/accidental-clicks'
import { AppRoute } from '@/core/page/app-route'
import { useInfiniteExtensions } from '@/core/records/extensions'
import type { FaxRecord } from '@/core/service/faxes'
import { keepOpenRecordUnread } from '@/inbox/mark-read-on-open'
import { BlockNumberToggleButton } from '@/people/quick-actions/block-number-toggle-button'
import { QuickActionButton } from '@/people/quick-actions/quick-action-button'
import { CopyLinkButton } from '@/ui/copy/copy-link-button'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { setModalState } from '@/ui/dialog/modal-state'
import { findFocusAfterSelectedRowRemoval } from '@/ui/list/neighbor-focus'
import { useDeleteFax, useResendFax, useSetFaxRead } from '../fax-queries'
import { getFaxNumber } from '../format-fax'

interface FaxActionsProps {
  pbxId: number
  fax: FaxRecord
}

const track = (event: FaxAnalyticsEvent) => telemetry.track(AnalyticsNamespace.FAXING, event)

export function FaxActions({ pbxId, fax }: FaxActionsProps) {
  const navigate = useNavigate()
  const readMutation = useSetFaxRead(pbxId, fax.id)
  const resendMutation = useResendFax(pbxId)
  const { mutate: deleteFax } = useDeleteFax(pbxId)
  const machines = useInfiniteExtensions({ type: 'VirtualFaxMachine' })
  const isRead = fax.read_at !== null

  const toggleRead = () => {
    if (isRead) keepOpenRecordUnread()
    readMutation.mutate(!isRead)
  }
  const confirmResend = () => {
    track(FaxAnalyticsEvent.QuickActionResend)
    openConfirmationDialog({
      getTexts: t => ({
        title: t('faxPage.confirmResend.title'),
        message: t('faxPage.confirmResend.message'),
        confirmText: t('faxPage.confirmResend.button'),
        cancelText: t('faxPage.confirmResend.cancel'),
      }),
      onConfirm: () => resendMutation.mutate(fax.id),
    })
  }
  const confirmDelete = () =>
    openConfirmationDialog({
      getTexts: t => ({
        title: t('faxPage.confirmDelete.title'),
        message: t('faxPage.confirmDelete.message'),
        confirmText: t('faxPage.confirmDelete.button'),
        cancelText: t('faxPage.confirmDelete.cancel'),
      }),
      isDestructive: true,
      getFocusTargetAfterConfirm: findFocusAfterSelectedRowRemoval,
      onConfirm: () => {
        deleteFax(fax)
        navigate(AppRoute.FAX)
      },
    })
  return (
    <>
      <QuickActionButton
        action={isRead ? 'markAsUnread' : 'markAsRead'}
        disabled={readMutation.isPending}
        {...UNDONE_BY_SECOND_CLICK}
        onClick={toggleRead}
      />
      <CopyLinkButton onCopied={() => track(FaxAnalyticsEvent.LinkCopied)} />
      <QuickActionButton
        action="newFax"
        onClick={() => {
          setModalState('faxModal', { open: true, number: getFaxNumber(fax) })
          track(FaxAnalyticsEvent.QuickActionReply)
        }}
      />
      <QuickActionButton action="resendFax" disabled={resendMutation.isPending} onClick={confirmResend} />
      {(machines.data?.length ?? 0) > 1 && (
        <QuickActionButton action="moveFax" onClick={() => setModalState('moveFaxModal', { open: true })} />
      )}
      {fax.direction === FaxDirection.Inbound && (
        <BlockNumberToggleButton number={fax.from_phone_number?.phone_number} />
      )}
      <QuickActionButton action="delete" onClick={confirmDelete} />
    </>
  )
}
