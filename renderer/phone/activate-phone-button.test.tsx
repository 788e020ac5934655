import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { RESET } from 'jotai/utils'
import { afterEach, expect, it, vi } from 'vitest'
import { getLegacyApiClient } from '@/core/session/service-client'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { appSettingsAtom } from '@/core/settings/stored-settings'
import { ConfirmModal } from '@/ui/dialog/confirm-modal'
import { ActivatePhoneButton } from './activate-phone-button'

const store = getDefaultStore()
const PBX = JSON.parse('{"id":7,"name":"Bright Smile"}')
const line = (id: number) => ({
  id,
  uuid: `${id}`,
  number: `100${id}`,
  name: `Line ${id}`,
  type: 'ExtensionLine',
})

afterEach(() => {
  act(() => store.set(appSettingsAtom, RESET))
  act(() => store.set(userSessionDataAtom, { pbxId: 7 }))
})

async function press(lines: number[] | undefined) {
  store.set(userSessionDataAtom, { pbxId: 7, pbx: PBX, ...(lines && { pbxExtensions: lines.map(line) }) })
  render(
    <>
      <ActivatePhoneButton label="Activate" noLineTexts="phoneSettingItems.confirmationModal" />
      <ConfirmModal />
    </>,
  )
  await userEvent.click(screen.getByRole('button', { name: 'Activate' }))
}
/** Returns the number of the active line, or false while the phone is off. */
const findLine = () =>
  store.get(appSettingsAtom).webPhone.isEnabled && store.get(userSessionDataAtom).currentUserExtension?.number

it('activates the only line immediately, but nothing before the lines have loaded', async () => {
  await press(undefined)
  expect(findLine()).toBe(false)
  act(() => store.set(userSessionDataAtom, { pbxId: 7, pbx: PBX, pbxExtensions: [line(1)] }))
  await userEvent.click(screen.getByRole('button', { name: 'Activate' }))
  expect(findLine()).toBe('1001')
})

it('lets the user select one of several lines', async () => {
  await press([1, 2])
  expect(findLine()).toBe(false)
  await userEvent.click(screen.getByRole('menuitem', { name: /Line 2/ }))
  expect(findLine()).toBe('1002')
})

it('refers a user without a line to the administrator, and finds a line that is assigned later', async () => {
  const get = vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get')
  const mockLines = (results: object[]) => get.mockResolvedValue({ ok: true, status: 200, data: { results } })
  mockLines([])
  await press([])
  const dialog = await screen.findByRole('dialog', { name: 'No Line Extensions Available' })
  expect(dialog.textContent).toContain('on this phone system (Bright Smile).')
  await userEvent.click(screen.getByRole('button', { name: 'Dismiss' }))
  await expect.poll(() => screen.queryByRole('dialog')).toBeNull()
  expect(findLine()).toBe(false)

  mockLines([line(1)])
  await userEvent.click(screen.getByRole('button', { name: 'Activate' }))
  await expect.poll(findLine).toBe('1001')
  get.mockRestore()
})
