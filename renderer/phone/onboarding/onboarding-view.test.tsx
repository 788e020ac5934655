/*
 * Checks what a click on the activation button does with unknown, one, several and no lines.
 * `press` writes a session to the store, renders the view beside the confirmation dialog and
 * clicks. The tests then read the chosen line back from the same store and count the calls of
 * `activate`.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { afterEach, expect, it, vi } from 'vitest'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { OnboardingView } from './onboarding-view'

/**
 * Components without a Provider use this default store, so writing to it changes what they render.
 */
const store = getDefaultStore()
const activate = vi.fn()
const PBX = JSON.parse('{"id":7,"name":"Bright Smile"}')
const line = (id: number) => ({
  id,
  uuid: `${id}`,
  number: `100${id}`,
  name: `Line ${id}`,
  type: 'ExtensionLine',
})

afterEach(() => {
  activate.mockClear()
  // Drops the lines and the chosen extension, so that no test starts with the choice of the one
  // before.
  act(() => store.set(userSessionDataAtom, { pbxId: 7 }))
})

async function press(lines: number[] | undefined) {
  // Leaves out `pbxExtensions` for undefined, which stands for lines not yet loaded. An empty
  // array is kept and means that the user has none.
  store.set(userSessionDataAtom, { pbxId: 7, pbx: PBX, ...(lines && { pbxExtensions: lines.map(line) }) })
  render(
    <>
      <OnboardingView onActivateButtonClick={activate} />
      <ConfirmModal />
    </>,
  )
  await userEvent.click(screen.getByRole('button', { name: 'Activate Phone' }))
}
const findLine = () => store.get(userSessionDataAtom).currentUserExtension?.number

it('takes the only line at once, and nothing before the lines are known', async () => {
  await press(undefined)
  expect(activate).not.toHaveBeenCalled()
  // The lines arrive while the view stays mounted, so the second click meets the new session
  // without another render call.
  act(() => store.set(userSessionDataAtom, { pbxId: 7, pbx: PBX, pbxExtensions: [line(1)] }))
  await userEvent.click(screen.getByRole('button', { name: 'Activate Phone' }))
  expect([findLine(), activate.mock.calls.length]).toEqual(['1001', 1])
})

it('asks which of several lines it is to be', async () => {
  await press([1, 2])
  expect(activate).not.toHaveBeenCalled()
  await userEvent.click(screen.getByRole('menuitem', { name: /Line 2/ }))
  expect([findLine(), activate.mock.calls.length]).toEqual(['1002', 1])
})

it('sends somebody without a line to the administrator', async () => {
  await press([])
  const dialog = await screen.findByRole('dialog', { name: 'No Line Extensions Available' })
  expect(dialog.textContent).toContain('on this phone system Bright Smile.')
  await userEvent.click(screen.getByRole('button', { name: 'Dismiss' }))
  // Polls because the dialog may remain in the document for a moment after the click.
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull()
  expect(activate).not.toHaveBeenCalled()
})
