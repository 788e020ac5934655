import { useAtom } from 'jotai'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { FaxAnalyticsEvent } from '@/core/analytics/fax-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, ToastDisposition } from '@/core/events/process-updated'
import { FileSizeLimit } from '@/core/formats/files'
import { formatPhoneNumber, toE164PhoneNumber } from '@/core/formats/phone-numbers'
import { UnconfirmedError } from '@/core/http/create-once'
import { formatRefusal } from '@/core/http/refusal'
import { showErrorToast } from '@/core/page/toasts'
import { useGetAllPhoneNumbers } from '@/core/records/phone-numbers'
import type { PhoneNumber } from '@/core/service/phone-numbers'
import { useAppSetting } from '@/core/settings/stored-settings'
import { VantriButton } from '@/ui/button/vantri-button'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { setModalState } from '@/ui/dialog/modal-state'
import { refreshFaxes } from '../fax-queries'
import { createCoverPageImage } from './cover-page'
import { type FaxDocument, measure } from './documents'
import { emailConfirmationsAtom } from './email-confirmations'
import { FaxForm } from './fax-form'
import { useLastUsedFaxNumber } from './from-number'
import { useSendFax } from './send-fax'
import { SendingProgress } from './sending-progress'

interface NewFaxDialogProps {
  pbxId: number
  open: boolean
  number: string | undefined
}

const track = (event: FaxAnalyticsEvent) => telemetry.track(AnalyticsNamespace.FAXING, event)
const close = () => setModalState('faxModal', { open: false })

export function NewFaxDialog({ pbxId, open, number }: NewFaxDialogProps) {
  const { t } = useTranslation()
  const numbers = useGetAllPhoneNumbers()
  const [lastUsed, rememberNumber] = useLastUsedFaxNumber(numbers.data)
  const [chosenNumber, chooseNumber] = useState<PhoneNumber>()
  const fromNumber = chosenNumber ?? lastUsed
  const [toNumber, setToNumber] = useState(() => formatPhoneNumber(number))
  const [documents, setDocuments] = useState<FaxDocument[]>([])
  const hasCoverPageByDefault = useAppSetting(settings => settings.fax.includeCoverPage)
  const [hasCoverPage, setHasCoverPage] = useState(hasCoverPageByDefault)
  const note = useRef('')
  const [confirmations, setConfirmations] = useAtom(emailConfirmationsAtom)

  const finish = (disposition: ToastDisposition, message = '') => {
    const isSent = disposition === ToastDisposition.Success
    rememberNumber(isSent ? (fromNumber ?? null) : null)
    track(isSent ? FaxAnalyticsEvent.SendSuccess : FaxAnalyticsEvent.SendFailure)
    EmitterService.emit(PROCESS_UPDATED, { disposition, domain: 'FAX', operation: 'send', message })
    refreshFaxes(pbxId)
    close()
  }
  const { send, isSending, progress } = useSendFax({
    onSuccess: () => finish(ToastDisposition.Success),
    onError: failure => {
      if (!(failure instanceof UnconfirmedError)) {
        finish(ToastDisposition.Error, formatRefusal(failure))
        return
      }
      // The form stays: another attempt looks for the fax before it sends it.
      showErrorToast({ message: t('faxPage.toast.sendUnconfirmed') })
      refreshFaxes(pbxId)
    },
  })
  const isReady =
    fromNumber !== undefined &&
    toE164PhoneNumber(toNumber) !== null &&
    documents.length > 0 &&
    measure(documents) <= FileSizeLimit.MAX_FAX
  const submit = () => {
    if (!isReady || isSending) return
    send({
      pbxId,
      fromNumber: fromNumber.number,
      toNumber,
      documents: documents.map(({ file }) => file),
      coverNote: hasCoverPage ? note.current : undefined,
      emails: confirmations.enabled ? confirmations.emails : [],
    })
  }
  const drawCoverPage = () =>
    createCoverPageImage({
      fromNumber: fromNumber?.number ?? '',
      toNumber,
      documents: documents.map(({ file }) => file),
      note: note.current,
    })
  const changeDocuments = (next: FaxDocument[]) => {
    if (next.length !== documents.length) {
      track(next.length > documents.length ? FaxAnalyticsEvent.FileSelected : FaxAnalyticsEvent.FileRemoved)
    }
    setDocuments(next)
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
      footer={
        !isSending && (
          <VantriButton disabled={!isReady} onClick={submit}>
            {t('newFaxModal.footer.sendButtonText')}
          </VantriButton>
        )
      }
    >
      {isSending ? (
        <SendingProgress progress={progress} />
      ) : (
        <FaxForm
          numbers={numbers}
          lastUsed={lastUsed}
          fromNumber={fromNumber}
          onFromNumberChange={chooseNumber}
          toNumber={toNumber}
          onToNumberChange={setToNumber}
          documents={documents}
          onDocumentsChange={changeDocuments}
          cover={{ isIncluded: hasCoverPage, onIncludedChange: setHasCoverPage, note, draw: drawCoverPage }}
          confirmations={confirmations}
          onConfirmationsToggle={enabled => setConfirmations({ ...confirmations, enabled })}
          onEmailsChange={changeEmails}
        />
      )}
    </ModalDialog>
  )
}
