import { afterEach, expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { EmitterService } from '@/core/events/event-bus'
import { PROCESS_UPDATED, type ProcessUpdatedPayload, ToastDisposition } from '@/core/events/process-updated'
import { watchOperationResults } from './operation-results'

const { Success, Error: Failure, Loading } = ToastDisposition
const parked = { callName: 'Anna $t(today)', parkingLotName: 'Parking 1' }
const moved = { voicemailId: 1, newExtensionId: 2 }

const create = vi.spyOn(appToaster, 'create').mockReturnValue('')
afterEach(() => create.mockClear())

it.each<[ProcessUpdatedPayload, string | undefined, string?]>([
  [{ domain: 'GENERAL', operation: 'copyLinkToClipboard', disposition: Success }, 'Link Copied to Clipboard'],
  [
    { domain: 'GENERAL', operation: 'copyLinkToClipboard', disposition: Failure },
    'Failed to copy link to clipboard.',
  ],
  [{ domain: 'GENERAL', operation: 'copyToClipboard', disposition: Loading }, undefined],
  [
    { domain: 'GENERAL', operation: 'switchedPbx', disposition: Success, message: 'Smile' },
    'PBX changed to:',
    'Smile',
  ],
  [
    { domain: 'WEBPHONE', operation: 'call_declined', disposition: Failure, context: 'José' },
    'Call from José declined',
  ],
  [
    { domain: 'WEBPHONE', operation: 'call_parked', disposition: Failure, context: parked },
    'Failed to park Anna $t(today) in Parking 1',
  ],
  [
    {
      domain: 'VOICEMAIL',
      operation: 'moveVoicemail',
      disposition: Success,
      context: { ...moved, markAsUnread: true },
    },
    'Voicemail successfully moved and marked as unread',
  ],
  [
    {
      domain: 'VOICEMAIL',
      operation: 'moveVoicemail',
      disposition: Success,
      context: { ...moved, markAsUnread: false },
    },
    'Voicemail successfully moved',
  ],
])('%o shows the toast %s', (process, title, description) => {
  const stop = watchOperationResults()
  EmitterService.emit(PROCESS_UPDATED, process)
  stop()
  EmitterService.emit(PROCESS_UPDATED, process)
  const type = process.disposition === Success ? 'success' : 'error'
  expect(create.mock.calls).toEqual(title ? [[{ type, title, description, duration: 3_250 }]] : [])
})
