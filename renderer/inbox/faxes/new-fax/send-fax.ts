import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { FaxDirection } from '@/core/formats/call-records'
import { toDialableNumber, toE164PhoneNumber } from '@/core/formats/phone-numbers'
import { createRecordOnce, UnknownOutcomeError } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import type { FaxRecord } from '@/core/service/faxes'
import { protectUnsavedWork } from '@/core/session/unsaved-work'
import { getApiFamilies } from '@/core/session/use-api'
import { assertFaxDocumentsUnchanged } from './changed-documents'
import { createCoverPageImage } from './cover-page'
import { countFaxPages, type FaxDocument } from './documents'

/** The shortest time that the progress is shown. A brief flash would leave doubts whether the fax was sent. */
const MIN_PROGRESS_MS = 2_500
const COMPLETE_DISPLAY_MS = 500
const UPDATE_INTERVAL_MS = 100

interface NewFax {
  pbxId: number
  /** Both numbers are formatted for display. */
  fromNumber: string
  toNumber: string
  documents: FaxDocument[]
  /** The fax has no cover page if this is undefined. */
  coverNote: string | undefined
  emails: string[]
}

/** `progress` runs from 0 to 1 while a fax is uploaded. */
export function useSendFax({
  onSuccess,
  onError,
}: {
  onSuccess: () => void
  onError: (failure: unknown) => void
}) {
  const [progress, setProgress] = useState(0)
  const { mutate, isPending } = useMutation({
    mutationFn: (fax: NewFax) => sendFax(fax, setProgress),
    onSuccess,
    onError,
  })
  return { send: mutate, isSending: isPending, progress }
}

async function sendFax(fax: NewFax, onProgress: (progress: number) => void): Promise<void> {
  const stopProtection = protectUnsavedWork()
  const startedAt = performance.now()
  let uploaded = 0
  const getElapsedShare = () => (performance.now() - startedAt) / MIN_PROGRESS_MS
  const timer = setInterval(() => onProgress(Math.min(uploaded, getElapsedShare(), 1)), UPDATE_INTERVAL_MS)
  try {
    const { fromNumber, toNumber, documents, ...others } = fax
    await assertFaxDocumentsUnchanged(documents)
    await createRecordOnce({
      key: [
        'fax',
        fromNumber,
        toNumber,
        others,
        documents.map(({ file }) => [file.name, file.size, file.lastModified]),
      ],
      create: async () => {
        unwrapResponse(
          await getApiFamilies().faxes.sendFax(await createFormData(fax), {
            onUploadProgress: ({ loaded, total }) => {
              uploaded = total ? loaded / total : 0
            },
          }),
        )
        // The response doesn't contain the new fax, so the app reads it from the list. Otherwise, a later attempt to send
        // an equal fax that had failed would find this one and count as successful.
        const [created] = await findSentFaxes(fax).catch(() => [])
        return created
      },
      findEqual: async ({ createdBefore }) =>
        (await findSentFaxes(fax)).filter(({ created_at }) => Date.parse(created_at) <= createdBefore),
    }).catch(async failure => {
      // A document that changes during the upload makes the request fail without a response. An `UnknownOutcomeError`
      // is kept, because the fax may have been sent.
      if (!(failure instanceof UnknownOutcomeError)) await assertFaxDocumentsUnchanged(documents)
      throw failure
    })
    uploaded = 1
    await wait(MIN_PROGRESS_MS - (performance.now() - startedAt))
    onProgress(1)
    await wait(COMPLETE_DISPLAY_MS)
  } finally {
    stopProtection()
    clearInterval(timer)
    onProgress(0)
  }
}

/** Returns the latest faxes that were sent from the same number to the same recipient, the newest first. */
async function findSentFaxes({ pbxId, fromNumber, toNumber }: NewFax): Promise<FaxRecord[]> {
  const query = { pbxId, direction: FaxDirection.Outbound, limit: 20 }
  const { results } = unwrapResponse(await getApiFamilies().faxes.getFaxList(query))
  const isSame = (record: FaxRecord['to_phone_number'], number: string) =>
    toE164PhoneNumber(record?.phone_number ?? '') === toE164PhoneNumber(number)
  return results.filter(
    fax => isSame(fax.from_phone_number, fromNumber) && isSame(fax.to_phone_number, toNumber),
  )
}

/** Creates the body of the request, with a cover page that is drawn from the same data. */
async function createFormData({
  pbxId,
  fromNumber,
  toNumber,
  documents,
  coverNote,
  emails,
}: NewFax): Promise<FormData> {
  const form = new FormData()
  if (coverNote !== undefined) {
    const pageCount = await countFaxPages(documents)
    form.append('files', await createCoverPageImage({ fromNumber, toNumber, pageCount, note: coverNote }))
  }
  for (const { file } of documents) form.append('files', file)
  form.append('from_pbx_id', String(pbxId))
  form.append('from_phone_number', toDialableNumber(fromNumber))
  form.append('to_phone_number', toDialableNumber(toNumber))
  form.append('is_multi_page', 'true')
  if (emails.length > 0) form.append('email_confirmation_to', emails.join(','))
  return form
}

const wait = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, Math.max(0, milliseconds)))
