import { useAtom } from 'jotai'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { FaxAnalyticsEvent } from '@/core/analytics/fax-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { showErrorToast } from '@/core/announcements/toasts'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { FileSizeLimit } from '@/core/formats/files'
import {
  formatPhoneNumberInput,
  hasSeveralPhoneNumbers,
  toDialableNumber,
  toE164PhoneNumber,
} from '@/core/formats/phone-numbers'
import { formatApiError } from '@/core/http/api-error-details'
import { UnknownOutcomeError } from '@/core/http/create-once'
import { useGetAllPhoneNumbers } from '@/core/records/phone-numbers'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { useProtectUnsavedWork } from '@/core/session/unsaved-work'
import { useAppSetting } from '@/core/settings/stored-settings'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { setModalState } from '@/ui/dialog/modal-state'
import { invalidateFaxes } from '../fax-queries'
import { ChangedFaxDocumentsError } from './changed-documents'
import { createCoverPageImage } from './cover-page'
import { canSendFaxDocument, useFaxDocumentProblems } from './document-problems'
import { countFaxPages, type FaxDocument, getFaxDocumentsSize } from './documents'
import { faxEmailConfirmationsAtom } from './email-confirmations'
import { FaxForm } from './fax-form'
import { useLastUsedFaxNumber } from './from-number'
import { useSendFax } from './send-fax'
import { FaxProgressBar } from './sending-progress'

interface NewFaxDialogProps {
  pbxId: number
  open: boolean
  number: string | undefined
}

const track = (event: FaxAnalyticsEvent) => telemetry.track(AnalyticsNamespace.FAXING, event)
const close = () => setModalState('faxModal', { open: false })

/** The dialog of `NewFaxModal`, which mounts a new one for each fax. */
export function NewFaxDialog({ pbxId, open, number }: NewFaxDialogProps) {
  const { t } = useTranslation()
  const numbers = useGetAllPhoneNumbers()
  const [lastUsed, setLastUsed] = useLastUsedFaxNumber(numbers.data)
  const [selectedNumber, setSelectedNumber] = useState<PhoneNumber>()
  const fromNumber = selectedNumber ?? lastUsed
  const recipientField = useRef<HTMLInputElement>(null)
  const [toNumber, setToNumber] = useState(() => formatPhoneNumberInput(toDialableNumber(number ?? '')))
  const [documents, setDocuments] = useState<FaxDocument[]>([])
  useProtectUnsavedWork(open && documents.length > 0)
  const [isAdding, setIsAdding] = useState(false)
  const hasCoverPageByDefault = useAppSetting(settings => settings.fax.includeCoverPage)
  const [hasCoverPage, setHasCoverPage] = useState(hasCoverPageByDefault)
  const note = useRef('')
  const [confirmations, setConfirmations] = useAtom(faxEmailConfirmationsAtom)

  const { problems, markChanged } = useFaxDocumentProblems(documents)
  const [noteFits, setNoteFits] = useState(true)

  const reportResult = (disposition: ToastDisposition, message = '') => {
    const isSent = disposition === ToastDisposition.Success
    setLastUsed(isSent ? (fromNumber ?? null) : null)
    track(isSent ? FaxAnalyticsEvent.SendSuccess : FaxAnalyticsEvent.SendFailure)
    EmitterService.emit(PROCESS_UPDATED, { disposition, domain: 'FAX', operation: 'send', message })
    invalidateFaxes(pbxId)
  }
  const { send, isSending, progress } = useSendFax({
    onSuccess: () => {
      reportResult(ToastDisposition.Success)
      close()
    },
    // After a failure the form stays open with all that the user has entered.
    onError: failure => {
      if (failure instanceof ChangedFaxDocumentsError) {
        markChanged(failure.documents)
        const fileName = failure.documents[0]?.file.name
        reportResult(ToastDisposition.Error, t('newFaxForm.documentChanged', { replace: { fileName } }))
        return
      }
      if (!(failure instanceof UnknownOutcomeError)) {
        reportResult(ToastDisposition.Error, formatApiError(failure))
        return
      }
      // The next attempt checks whether the service already has the fax.
      showErrorToast({ message: t('faxPage.toast.sendUnconfirmed') })
      invalidateFaxes(pbxId)
    },
  })
  const sendButton = useFocusAfterFailure({ open, isSending })
  const isToNumberValid = toE164PhoneNumber(toNumber) !== null && !hasSeveralPhoneNumbers(toNumber)
  const isReady =
    fromNumber !== undefined &&
    isToNumberValid &&
    documents.length > 0 &&
    !isAdding &&
    documents.every(document => canSendFaxDocument(document, problems)) &&
    (noteFits || !hasCoverPage) &&
    getFaxDocumentsSize(documents) <= FileSizeLimit.MAX_FAX
  const submit = () => {
    if (!isReady || isSending) return
    // A failure clears the stored number, but the form keeps its selection.
    setSelectedNumber(fromNumber)
    send({
      pbxId,
      fromNumber: fromNumber.number,
      toNumber,
      documents,
      coverNote: hasCoverPage ? note.current : undefined,
      emails: confirmations.enabled ? confirmations.emails : [],
    })
  }
  const drawCoverPage = async () =>
    createCoverPageImage({
      fromNumber: fromNumber?.number ?? '',
      toNumber,
      pageCount: await countFaxPages(documents),
      note: note.current,
    })
  const addDocuments = (added: FaxDocument[]) => {
    track(FaxAnalyticsEvent.FileSelected)
    setDocuments(current => [...current, ...added])
  }
  const changeDocuments = (next: FaxDocument[]) => {
    if (next.length < documents.length) track(FaxAnalyticsEvent.FileRemoved)
    // Documents that were just added may not be rendered yet, so `next` lacks them.
    setDocuments(current => [...next, ...current.filter(document => !documents.includes(document))])
  }
  const changeEmails = (emails: string[]) => {
    if (emails.length !== confirmations.emails.length) {
      const isAdded = emails.length > confirmations.emails.length
      track(isAdded ? FaxAnalyticsEvent.ConfirmationEmailAdded : FaxAnalyticsEvent.ConfirmationEmailRemoved)
    }
    setConfirmations({ ...confirmations, emails })
  }
  return (
    <ModalDialog
      open={open}
      onClose={close}
      closeDisabled={isSending}
      closeButton={!isSending}
      title={t('newFaxModal.header')}
      initialFocusEl={() => recipientField.current}
      footer={
        !isSending && (
          <VantriButton ref={sendButton} disabled={!isReady} onClick={submit}>
            {t('newFaxModal.footer.sendButtonText')}
          </VantriButton>
        )
      }
    >
      {isSending ? (
        <FaxProgressBar progress={progress} />
      ) : (
        <FaxForm
          numbers={numbers}
          lastUsed={lastUsed}
          fromNumber={fromNumber}
          onFromNumberChange={setSelectedNumber}
          toNumber={toNumber}
          isToNumberValid={isToNumberValid}
          onToNumberChange={setToNumber}
          recipientField={recipientField}
          picker={{
            documents,
            problems,
            onAdd: addDocuments,
            onChange: changeDocuments,
            isAdding,
            onAddingChange: setIsAdding,
          }}
          cover={{
            isIncluded: hasCoverPage,
            onIncludedChange: setHasCoverPage,
            note,
            onNoteFitsChange: setNoteFits,
            createFile: drawCoverPage,
          }}
          confirmations={confirmations}
          onConfirmationsToggle={enabled => setConfirmations({ ...confirmations, enabled })}
          onEmailsChange={changeEmails}
        />
      )}
    </ModalDialog>
  )
}

/**
 * Returns a ref for the send button. The button is replaced while sending, and gets the focus back after a failure.
 */
function useFocusAfterFailure({ open, isSending }: { open: boolean; isSending: boolean }) {
  const sendButton = useRef<HTMLButtonElement>(null)
  const wasSending = useRef(false)
  useEffect(() => {
    const button = sendButton.current
    if (open && wasSending.current && !isSending && button) {
      const target = button.disabled ? button.closest<HTMLElement>('[role=dialog]') : button
      target?.focus()
    }
    wasSending.current = isSending
  }, [open, isSending])
  return sendButton
}
