import { getDefaultStore } from 'jotai'
import { expect, it } from 'vitest'
import { closeConfirmationDialog, confirmationDialogAtom } from '@/ui/dialog/confirmation'
import { confirmAndLogOut } from './log-out'

it('asks before the draft of a text is deleted', async () => {
  const isAsking = () => getDefaultStore().get(confirmationDialogAtom) !== null
  // A draft that only contains spaces is no text.
  localStorage.setItem('messageDrafts', '{"12":" "}')
  await confirmAndLogOut()
  expect(isAsking()).toBe(false)
  localStorage.setItem('messageDrafts', '{"12":"Your appointment"}')
  await confirmAndLogOut()
  expect(isAsking()).toBe(true)
  closeConfirmationDialog()
})
