import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { deleteStoredText, storeTextUnlessSentSoon } from '@/inbox/texts/stored-texts'
import { closeConfirmationDialog, confirmationDialogAtom } from '@/ui/dialog/confirmation'
import { confirmAndLogOut } from './log-out'

const isAsking = () => getDefaultStore().get(confirmationDialogAtom) !== null

it('asks before the draft of a text is deleted', async () => {
  // A draft that only contains spaces is no text.
  localStorage.setItem('messageDrafts', '{"12":" "}')
  await confirmAndLogOut()
  expect(isAsking()).toBe(false)
  localStorage.setItem('messageDrafts', '{"12":"Your appointment"}')
  await confirmAndLogOut()
  expect(isAsking()).toBe(true)
  closeConfirmationDialog()
})

it('does not ask about a text that is sent a moment later', async () => {
  vi.useFakeTimers()
  // The tests run without IndexedDB.
  vi.spyOn(console, 'warn').mockReturnValue()
  storeTextUnlessSentSoon({ uuid: 'a', threadId: 5, body: 'On my way', created_at: '2027-01-04T09:00:00Z' })
  const loggingOut = confirmAndLogOut()
  await vi.advanceTimersByTimeAsync(500)
  await deleteStoredText('a')
  await vi.advanceTimersByTimeAsync(100)
  await loggingOut
  expect(isAsking()).toBe(false)
  vi.useRealTimers()
})
